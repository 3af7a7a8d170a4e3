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

/** The swaps and bridges made here, as the wallet has noted them. */
export type TradeHistory = Readonly<Record<string, BridgeHistoryItem>>;

type Asset = BridgeHistoryItem['quote']['srcAsset'];

const STATUS: Partial<Record<string, ActivityStatus>> = {
  FAILED: 'failed',
  COMPLETE: 'success',
  PENDING: 'pending',
  SUBMITTED: 'pending',
};

const indexes = new WeakMap<TradeHistory, Map<string, BridgeHistoryItem[]>>();

/** The trades that a transaction has carried out: more than one where several tokens were sold at once. */
export function findTrades(history: TradeHistory, item: ActivityItem): BridgeHistoryItem[] {
  const index = indexOf(history);
  const records = getLocalGroup(item)?.transactions ?? [];
  const keys = [...records.flatMap(({ id, actionId }) => [id, actionId]), item.hash?.toLowerCase()];
  return keys.map((key) => (key ? index.get(key) : undefined)).find(Boolean) ?? [];
}

export const isTradeUnderWay = ({ status }: BridgeHistoryItem): boolean => STATUS[status.status] === 'pending';

const isBridge = ({ quote }: BridgeHistoryItem) =>
  formatChainIdToCaip(quote.srcChainId) !== formatChainIdToCaip(quote.destChainId);

/** The item told as what the user did, with what left and what arrived. */
export function applyTrades(item: ActivityItem, trades: readonly BridgeHistoryItem[]): ActivityItem {
  const [trade] = trades;
  // A cancel has moved nothing.
  if (!trade || item.status === 'cancelled') return item;
  if (trades.length === 1 && isBridge(trade)) return applyBridgeQuote(item, trade);
  const { sourceToken, soldTokens, destinationToken } = getSwapTokenEnrichment(trades);
  const reported = item.data.destinationToken;
  // The service has seen what came; the quote only promised it. Of several sales it tells one.
  const isReported =
    trades.length === 1 &&
    reported?.amount &&
    reported.assetId?.toLowerCase() === destinationToken?.assetId?.toLowerCase();
  const received = isReported ? { ...destinationToken, ...reported } : destinationToken;
  const data = withoutAbsent({ ...toDataOfTrade(item, trades), sourceToken, soldTokens, destinationToken: received });
  return { ...item, type: 'swap', data };
}

/** A bridge is under way until the money is on the other chain, however long its transaction has been in a block. */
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

/** Of several sales at once there is no one token that left. */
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

/** Our fee is taken out of what the user gives, before the rest is traded. */
function getAmountSent({ quote }: BridgeHistoryItem): string {
  const { amount, asset } = quote.feeData.nembrabridge ?? {};
  const isOfSource = asset?.assetId === quote.srcAsset.assetId;
  return String(BigInt(quote.srcTokenAmount) + (isOfSource ? BigInt(amount ?? 0) : 0n));
}

const toAmount = ({ assetId, decimals, symbol }: Asset, amount: string | undefined, direction: ActivityDirection) =>
  withoutAbsent<ActivityTokenAmount>({ direction, amount, assetId, decimals, symbol });

/** Where a relay has carried the trade, its gas was taken out of what was traded. */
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

/** Whether a transaction has only brought what a bridge tells of already. */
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
