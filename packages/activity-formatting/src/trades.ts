import type { BridgeHistoryItem } from '@nembra/bridge-status-controller';
import { formatChainIdToCaip } from '@nembra/primitives';
import { getLocalGroup } from './readers';
import {
  type ActivityDirection,
  type ActivityItem,
  type ActivityStatus,
  type ActivityTokenAmount,
  GAS_FEE_SPONSORED,
} from './types';
import { withoutAbsent } from './values';

/** The wallet's records of its swaps and bridges. */
export type TradeHistory = Readonly<Record<string, BridgeHistoryItem>>;

type Asset = BridgeHistoryItem['quote']['srcAsset'];

const STATUS: Partial<Record<string, ActivityStatus>> = {
  FAILED: 'failed',
  COMPLETE: 'success',
  PENDING: 'pending',
  SUBMITTED: 'pending',
};

const indexes = new WeakMap<TradeHistory, Map<string, BridgeHistoryItem[]>>();

/** Finds the trades of a transaction. There are several if the user sold several tokens at once. */
export function findTrades(history: TradeHistory, item: ActivityItem): BridgeHistoryItem[] {
  const index = indexOf(history);
  const records = getLocalGroup(item)?.transactions ?? [];
  const keys = [...records.flatMap(({ id, actionId }) => [id, actionId]), item.hash?.toLowerCase()];
  return keys.map((key) => (key ? index.get(key) : undefined)).find(Boolean) ?? [];
}

export const isTradeUnderWay = ({ status }: BridgeHistoryItem): boolean => STATUS[status.status] === 'pending';

const isBridge = ({ quote }: BridgeHistoryItem) =>
  formatChainIdToCaip(quote.srcChainId) !== formatChainIdToCaip(quote.destChainId);

/** Turns a transaction's item into that of its trade, with sent and received amounts. */
export function applyTrades(item: ActivityItem, trades: readonly BridgeHistoryItem[]): ActivityItem {
  const [trade] = trades;
  // A cancellation moved nothing.
  if (!trade || item.status === 'cancelled') return item;
  if (trades.length === 1 && isBridge(trade)) return applyBridgeQuote(item, trade);
  const { sourceToken, soldTokens, destinationToken } = getSwapTokenEnrichment(trades);
  const reported = item.data.destinationToken;
  // Prefer the received amount that the service reports to the quoted one. Several sales are added up from their trades.
  const isReported =
    trades.length === 1 &&
    reported?.amount &&
    reported.assetId?.toLowerCase() === destinationToken?.assetId?.toLowerCase();
  const received = isReported ? { ...destinationToken, ...reported } : destinationToken;
  const data = withoutAbsent({ ...toDataOfTrade(item, trades), sourceToken, soldTokens, destinationToken: received });
  return { ...item, type: 'swap', data };
}

/** Applies the quote of a bridge, which is pending until the money arrives on the other chain. */
function applyBridgeQuote(item: ActivityItem, trade: BridgeHistoryItem): ActivityItem {
  const { quote, status } = trade;
  const received = status.destChain?.amount ?? quote.destTokenAmount;
  return {
    ...item,
    type: 'bridge',
    status: item.status === 'failed' ? 'failed' : (STATUS[status.status] ?? item.status),
    data: withoutAbsent({
      ...toDataOfTrade(item, [trade]),
      sourceToken: toAmount(quote.srcAsset, getAmountSent(trade), 'out'),
      destinationToken: toAmount(quote.destAsset, received, 'in'),
    }),
  };
}

/** The sold and bought tokens of one or several trades. */
function getSwapTokenEnrichment(trades: readonly BridgeHistoryItem[]) {
  const [first, ...others] = trades;
  if (!first) return {};
  const { destAsset } = first.quote;
  const isOneTarget = others.every(({ quote }) => quote.destAsset.assetId === destAsset.assetId);
  const received = trades.reduce((sum, { quote, status }) => {
    return sum + BigInt(status.destChain?.amount ?? (quote.destTokenAmount || quote.minDestTokenAmount));
  }, 0n);
  const sold = trades.map((trade) => toAmount(trade.quote.srcAsset, getAmountSent(trade), 'out'));
  return {
    sourceToken: others.length === 0 ? sold[0] : undefined,
    soldTokens: others.length === 0 ? undefined : sold,
    destinationToken: toAmount(destAsset, isOneTarget ? String(received) : undefined, 'in'),
  };
}

/** The whole sent amount, including our fee, which is taken off before the trade. */
function getAmountSent({ quote }: BridgeHistoryItem): string {
  const { amount, asset } = quote.feeData.nembrabridge ?? {};
  const isOfSource = asset?.assetId === quote.srcAsset.assetId;
  return String(BigInt(quote.srcTokenAmount) + (isOfSource ? BigInt(amount ?? 0) : 0n));
}

const toAmount = ({ assetId, decimals, symbol }: Asset, amount: string | undefined, direction: ActivityDirection) =>
  withoutAbsent<ActivityTokenAmount>({ direction, amount, assetId, decimals, symbol });

/** The remaining data of a trade's item. If a relay submitted the trade, the gas was paid from the traded amount. */
function toDataOfTrade({ data: { from, fees } }: ActivityItem, [trade, ...others]: readonly BridgeHistoryItem[]) {
  const { gasIncluded, gasIncluded7702, gasSponsored, feeData } = trade?.quote ?? {};
  const { amount, asset } = feeData?.txFee ?? {};
  const batchFee = [trade, ...others].find((one) => one?.proceedsFee)?.proceedsFee;
  if (batchFee) return { from, fees: [{ type: 'gasToken', amount: batchFee.amount, ...batchFee.asset }] };
  if (gasSponsored) return { from, fees: [{ type: GAS_FEE_SPONSORED }] };
  if (others.length > 0 || !(gasIncluded || gasIncluded7702) || !asset || !amount) return { from, fees };
  const { assetId, decimals, symbol } = asset;
  return { from, fees: [{ type: 'gasToken', amount, assetId, decimals, symbol }] };
}

const arrivals = new WeakMap<TradeHistory, Set<string>>();

/** Whether a transaction is only the arrival of a bridge that already has an item. */
export function isArrivalOfTrade(history: TradeHistory, { hash }: ActivityItem): boolean {
  let known = arrivals.get(history);
  if (!known) {
    const bridges = Object.values(history).filter(isBridge);
    known = new Set(bridges.flatMap(({ status }) => status.destChain?.txHash?.toLowerCase() ?? []));
    arrivals.set(history, known);
  }
  return hash !== undefined && known.has(hash.toLowerCase());
}

function indexOf(history: TradeHistory): Map<string, BridgeHistoryItem[]> {
  const known = indexes.get(history);
  if (known) return known;
  const index = new Map<string, BridgeHistoryItem[]>();
  for (const [key, trade] of Object.entries(history)) {
    const { actionId, originalTransactionId, status, txMetaId } = trade;
    const names = [key, actionId, txMetaId, originalTransactionId, status.srcChain.txHash?.toLowerCase()];
    for (const name of new Set(names)) if (name) index.set(name, [...(index.get(name) ?? []), trade]);
  }
  indexes.set(history, index);
  return index;
}
