import type { BridgeHistoryItem } from '@nembra/bridge-status-controller';
import { getHexEvmChainId, normalizeAssetId, parseCaipAssetType } from '@nembra/primitives';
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
  // Not at the end of the trade: by then the phone may be locked, or the app killed.
  controllerMessenger.subscribe(
    'BridgeStatusController:stateChange',
    (trades: Trades, previous) => {
      for (const [key, trade] of Object.entries(trades)) {
        if (!hasLeft(trade) || hasLeft(previous?.[key])) continue;
        // It is listed by then; only its balance could not be read yet.
        listBoughtToken(context, trade).catch(() => undefined);
      }
    },
    ({ txHistory }) => txHistory,
  );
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

type Trades = Record<string, BridgeHistoryItem>;

const hasLeft = (trade: BridgeHistoryItem | undefined): boolean => trade?.status.srcChain.txHash !== undefined;

/** No search brings what its owner has hidden or lists by hand: the money would seem to be gone. */
async function listBoughtToken(
  { AccountsController, AssetsController, PreferencesController }: Engine['context'],
  { account, recipient = account, quote }: BridgeHistoryItem,
): Promise<void> {
  const holder = AccountsController.getAccountByAddress(recipient);
  const assetId = normalizeAssetId(quote.destAsset.assetId);
  if (!holder || assetId.includes('/slip44:')) return;
  const { assetsBalance, assetPreferences } = AssetsController.state;
  const isFound = PreferencesController.state.useTokenDetection || assetsBalance[holder.id]?.[assetId] !== undefined;
  if (!isFound || assetPreferences[assetId]?.hidden) await AssetsController.addCustomAsset(holder.id, assetId);
}
