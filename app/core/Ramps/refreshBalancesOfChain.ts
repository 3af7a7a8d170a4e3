/*
 * Has the assets controller read the balances of the wallet's accounts on one EVM chain again. It
 * does nothing for other chains or while the wallet is locked, and logs a failure instead of
 * throwing, so callers need not catch it.
 */
import { formatChainIdToCaip } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';
import { getEvmHexChainId } from '~/util/ramps';

/** Refreshes the balances after a purchase or a sale, without waiting for the next poll. */
export async function refreshBalancesOfChain(chainId: string | undefined): Promise<void> {
  try {
    const hexChainId = getEvmHexChainId(chainId);
    if (!hexChainId || !EngineHolder.isUnlocked) return;
    const { AccountsController, AssetsController } = EngineHolder.context;
    const chainIds = [formatChainIdToCaip(hexChainId)];
    await AssetsController.getAssets(AccountsController.listAccounts(), { chainIds, forceUpdate: true });
  } catch (error) {
    AppLogger.error(error, 'The balances could not be read after an order');
  }
}
