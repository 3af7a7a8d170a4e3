import { getHexEvmChainId, parseCaipAssetType } from '@nembra/primitives';
import { resetBridgeTokenInputs } from '~/actions/bridge';
import { ReduxService } from '~/core/redux/ReduxService';
import type { Engine } from '../Engine';

/** Trades are taken up where the last run or the lock left them. Behind a lock nobody is asked about them, or for quotes. */
export function followSwaps({ context, controllerMessenger }: Engine): void {
  controllerMessenger.subscribe('KeyringController:unlock', () => context.BridgeStatusController.resume());
  controllerMessenger.subscribe('KeyringController:lock', () => {
    context.BridgeController.resetState();
    context.BridgeStatusController.rest();
  });
  // What one account was about to trade is not the next one's.
  controllerMessenger.subscribe('AccountTreeController:selectedAccountGroupChange', () => {
    ReduxService.store.dispatch(resetBridgeTokenInputs());
    context.BridgeController.resetState();
  });
  // What has arrived on the other chain appears by itself.
  controllerMessenger.subscribe('BridgeStatusController:destinationTransactionCompleted', async (assetId) => {
    const chainId = getHexEvmChainId(parseCaipAssetType(assetId).chainId);
    if (!chainId) return;
    const { AccountTrackerController, NetworkController, TokenBalancesController, TokenDetectionController } = context;
    // Where one fails, the next poll brings the same.
    await Promise.allSettled([
      TokenDetectionController.detectTokens({ chainIds: [chainId] }),
      TokenBalancesController.updateBalances({ chainIds: [chainId] }),
      (async () => AccountTrackerController.refresh([NetworkController.findNetworkClientIdByChainId(chainId)]))(),
    ]);
  });
}
