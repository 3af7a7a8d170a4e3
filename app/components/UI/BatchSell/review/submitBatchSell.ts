import { type BridgeQuote, listTradeSteps, StatusTypes } from '@nembra/bridge-controller';
import { submitOnDevice } from '~/components/UI/HardwareSteps';
import { followSubmittedTrade, markQuickBuyTradeSettled } from '~/components/UI/QuickBuy';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { PostTradeStatus } from '~/selectors/tradeStatus';
import { isHardwareAccount } from '~/util/address';
import { AppLogger } from '~/util/logger';
import { KestlyticsSwapsEventSource } from '~/util/swaps';

/** Sells several tokens in one submission. Resolves to false if another trade was being submitted. */
export async function submitBatchSell({
  accountAddress,
  quotes,
  isStxEnabled,
  isWatched,
}: {
  accountAddress: string;
  quotes: readonly BridgeQuote[];
  isStxEnabled: boolean;
  isWatched(): boolean;
}): Promise<boolean> {
  const { BridgeController, BridgeStatusController, TransactionController } = EngineHolder.context;
  const symbols = quotes.map(({ quote }) => quote.srcAsset.symbol).join(', ');
  const requestIds = quotes.map(({ quote }) => quote.requestId);
  // An earlier attempt with the same quotes has its own history entries.
  const earlier = new Set(listTrades().map(({ actionId }) => actionId));
  const listOwn = () =>
    listTrades().filter(({ actionId, quote }) => !earlier.has(actionId) && requestIds.includes(quote.requestId));
  const trade = {
    mode: 'sell',
    symbol: symbols,
    failedTitle: strings('batch_sell.not_all_sold'),
    startTime: Date.now(),
    readStatus: () => readEnd(listOwn()),
  } as const;
  const send = () =>
    BridgeStatusController.submitBatchSell({
      accountAddress,
      quoteResponses: [...quotes],
      isStxEnabled,
      location: BridgeController.getLocation() ?? KestlyticsSwapsEventSource.MainView,
    });
  const submit = async () => {
    try {
      return isHardwareAccount(accountAddress)
        ? await submitOnDevice({ fromAddress: accountAddress, steps: listTradeSteps(quotes), submit: send })
        : await send();
    } catch (error) {
      // If the trades are sent one by one, some may have succeeded before one failed. It would be wrong to report that
      // nothing was sent.
      const sold = listOwn().find(({ status }) => status.status !== StatusTypes.FAILED);
      if (!sold) throw error;
      AppLogger.error(error, 'Only a part was sold');
      const hash = sold.status.srcChain.txHash;
      const record = TransactionController.state.transactions.find((one) => hash !== undefined && one.hash === hash);
      return { id: record?.id ?? sold.actionId };
    } finally {
      // One toast tells the result of the whole sale, in place of one for each transaction.
      for (const { txMetaId } of listOwn()) if (txMetaId) markQuickBuyTradeSettled(txMetaId);
    }
  };
  const submitted = await followSubmittedTrade(trade, submit, isWatched);
  return submitted !== undefined;
}

const listTrades = () => Object.values(EngineHolder.context.BridgeStatusController.state.txHistory);

/** The sale is complete only when every trade is, because each may be sent in its own transaction. */
function readEnd(items: ReturnType<typeof listTrades>): PostTradeStatus {
  const has = (...ends: string[]) => items.some(({ status }) => ends.includes(status.status));
  if (items.length === 0 || has(StatusTypes.PENDING, StatusTypes.SUBMITTED)) return PostTradeStatus.InProgress;
  return has(StatusTypes.FAILED) ? PostTradeStatus.Failed : PostTradeStatus.Success;
}
