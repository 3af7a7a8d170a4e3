import { isCaipAssetType, normalizeAssetId } from '@nembra/primitives';
import type { RampsOrder } from '@nembra/ramps-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';

/** Lists the bought token, even if the wallet would not detect it. */
export async function listBoughtToken({ orderType, cryptoCurrency = {}, walletAddress }: RampsOrder): Promise<void> {
  const { assetId, symbol, name = symbol, decimals } = cryptoCurrency;
  const isToken = isCaipAssetType(assetId) && !assetId.includes('/slip44:');
  if (/sell/i.test(orderType) || !isToken || !symbol || !name || decimals === undefined) return;
  try {
    const { AccountsController, AssetsController } = EngineHolder.context;
    const account = AccountsController.getAccountByAddress(walletAddress);
    if (!account || !EngineHolder.isUnlocked) return;
    // On EVM chains the contract itself gives the token's data: with wrong decimals, every amount would be wrong.
    const info = assetId.startsWith('eip155:') ? undefined : { symbol, name, decimals };
    await AssetsController.addCustomAsset(account.id, normalizeAssetId(assetId), info);
  } catch (error) {
    // The token is listed first, so only reading its balance can have failed.
    AppLogger.error(error, 'A bought token could not be listed');
  }
}
