import type { BridgeHistoryItem } from '@nembra/bridge-status-controller';
import { getHexEvmChainId, parseCaipAssetType } from '@nembra/primitives';
import { resetBridgeTokenInputs } from '~/actions/bridge';
import { ReduxService } from '~/core/redux/ReduxService';
import type { Engine } from '../Engine';
import { listReceivedToken } from './listReceivedToken';

/**
 * Resumes trades that the last run or the lock interrupted. A locked wallet requests neither their status nor quotes.
 */
export function followSwaps({ context, controllerMessenger }: Engine): void {
  controllerMessenger.subscribe('KeyringController:unlock', () => context.BridgeStatusController.resume());
  controllerMessenger.subscribe('KeyringController:lock', () => {
    context.BridgeController.resetState();
    context.BridgeStatusController.rest();
  });
  // A trade that was being entered for one account does not carry over to the next.
  controllerMessenger.subscribe('AccountTreeController:selectedAccountGroupChange', () => {
    ReduxService.store.dispatch(resetBridgeTokenInputs());
    context.BridgeController.resetState();
  });
  // The bought token is listed when the trade is sent: at its end the phone may be locked, or the app killed.
  controllerMessenger.subscribe(
    'BridgeStatusController:stateChange',
    (trades: Trades, previous) => {
      for (const [key, trade] of Object.entries(trades)) {
        if (!hasLeft(trade) || hasLeft(previous?.[key])) continue;
        const { account, recipient: address = account, quote } = trade;
        void listReceivedToken(context, { address, assetId: quote.destAsset.assetId });
      }
    },
    ({ txHistory }) => txHistory,
  );
  // Tokens that arrive on the other chain appear without a manual refresh.
  controllerMessenger.subscribe('BridgeStatusController:destinationTransactionCompleted', async (assetId) => {
    const chainId = getHexEvmChainId(parseCaipAssetType(assetId).chainId);
    if (!chainId) return;
    const { AccountTrackerController, NetworkController, TokenBalancesController, TokenDetectionController } = context;
    // If one of these fails, the next poll brings the same result.
    await Promise.allSettled([
      TokenDetectionController.detectTokens({ chainIds: [chainId] }),
      TokenBalancesController.updateBalances({ chainIds: [chainId] }),
      (async () => AccountTrackerController.refresh([NetworkController.findNetworkClientIdByChainId(chainId)]))(),
    ]);
  });
}

type Trades = Record<string, BridgeHistoryItem>;

const hasLeft = (trade: BridgeHistoryItem | undefined): boolean => trade?.status.srcChain.txHash !== undefined;
