import { isCaipAssetType, normalizeAssetId } from '@nembra/primitives';
import type { RampsOrder } from '@nembra/ramps-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';

/** Shows what was bought, also where the wallet would not find the token by itself. */
export async function listBoughtToken({ orderType, cryptoCurrency = {}, walletAddress }: RampsOrder): Promise<void> {
  const { assetId, symbol, name = symbol, decimals } = cryptoCurrency;
  const isToken = isCaipAssetType(assetId) && !assetId.includes('/slip44:');
  if (/sell/i.test(orderType) || !isToken || !symbol || !name || decimals === undefined) return;
  try {
    const { AccountsController, AssetsController } = EngineHolder.context;
    const account = AccountsController.getAccountByAddress(walletAddress);
    if (!account || !EngineHolder.isUnlocked) return;
    // A contract tells itself what it is: by other decimals, every amount of the token would be another.
    const info = assetId.startsWith('eip155:') ? undefined : { symbol, name, decimals };
    await AssetsController.addCustomAsset(account.id, normalizeAssetId(assetId), info);
  } catch (error) {
    // It is listed by then; only its balance could not be read yet.
    AppLogger.error(error, 'A bought token could not be listed');
  }
}
