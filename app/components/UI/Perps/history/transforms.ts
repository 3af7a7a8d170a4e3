import type { PerpsActivityKind } from '@nembra/activity-formatting';
import {
  decodeUsdcTransfer,
  getPerpsDisplaySymbol,
  isSpotMarket,
  type PerpsDepositRequest,
  type PerpsFundingRecord,
  type PerpsOrder,
  type PerpsOrderFill,
  type PerpsUserHistoryItem,
  type PerpsWithdrawalRequest,
  USDC_SYMBOL,
} from '@nembra/perps-controller';
import { formatPercent } from '@nembra/primitives';
import { type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { locale, strings } from '~/locales/i18n';
import { getIntlNumberFormatter } from '~/util/intl';
import { describeCoins, describeOrderSize } from '../orders/describeCoins';
import { formatOrderLabel } from '../orders/orderDisplay';
import {
  FillType,
  type PerpsTransaction,
  PerpsOrderTransactionStatus as Status,
  PerpsOrderTransactionStatusType as StatusType,
} from './types';

const read = (text: string | undefined): BigNumber => {
  const value = new BigNumber(text || 0);
  return value.isFinite() ? value : new BigNumber(0);
};

/** Uses exact decimals, since floating-point numbers would round some halves down. */
const toCents = (amount: BigNumber) => amount.abs().toFixed(2, BigNumber.ROUND_HALF_UP);
const writeDollars = (amount: string, isPositive: boolean, minimumFractionDigits = 2) => {
  const options = { style: 'currency', currency: 'USD', currencyDisplay: 'narrowSymbol' } as const;
  const digits = { minimumFractionDigits, maximumFractionDigits: 20 };
  return `${isPositive ? '+' : '-'}${getIntlNumberFormatter(locale, { ...options, ...digits }).format(amount)}`;
};

export function transformFundingToTransactions(payments: readonly PerpsFundingRecord[]): PerpsTransaction[] {
  return payments.map(({ symbol, amountUsd, rate, timestamp }) => {
    const amount = read(amountUsd);
    const isPositive = amount.gt(0);
    return {
      id: `funding-${timestamp}-${symbol}`,
      type: 'funding',
      category: 'funding_fee',
      title: strings(isPositive ? 'perps.transactions.funding.received' : 'perps.transactions.funding.paid'),
      subtitle: getPerpsDisplaySymbol(symbol),
      timestamp,
      asset: symbol,
      fundingAmount: {
        isPositive,
        fee: writeDollars(amount.abs().toFixed(), isPositive, 0),
        feeNumber: amount.toNumber(),
        rate: formatPercent(read(rate).times(100).toNumber(), { maximumFractionDigits: 10 }),
      },
    };
  });
}

const STATUS_TEXTS: Readonly<Record<string, Parameters<typeof strings>[0]>> = {
  completed: 'perps.transactions.activity.status_completed',
  failed: 'perps.transactions.activity.status_failed',
};
const describeStatus = (status: string) =>
  strings(STATUS_TEXTS[status] ?? 'perps.transactions.activity.status_pending');

type Money = Pick<PerpsTransaction, 'id' | 'timestamp' | 'asset'> & {
  type: 'deposit' | 'withdrawal';
  amount: string;
  /** The amount shown in the title. */
  shownAmount?: string;
  hasAmount?: boolean;
  amountNumber?: number;
  txHash?: string;
  status: string;
};

function toMoneyRow({ id, type, timestamp, asset, txHash = '', status, ...money }: Money): PerpsTransaction {
  const { amount, shownAmount = amount, hasAmount = true } = money;
  const isPositive = type === 'deposit';
  const value = read(amount);
  const parameters = { amount: shownAmount, symbol: asset };
  const titles = isPositive
    ? (['perps.transactions.activity.deposited_amount', 'perps.transactions.activity.deposit_title'] as const)
    : (['perps.transactions.activity.withdrew_amount', 'perps.transactions.activity.withdrawal_title'] as const);
  return {
    id,
    type,
    category: type,
    title: hasAmount ? strings(titles[0], parameters) : strings(titles[1]),
    subtitle: describeStatus(status),
    timestamp,
    asset,
    depositWithdrawal: {
      amount: writeDollars(toCents(value), isPositive),
      amountNumber: money.amountNumber ?? value.toNumber(),
      isPositive,
      asset,
      txHash,
      status,
      type,
    },
  };
}

/** Deposits and withdrawals from the exchange's ledger. */
export const transformUserHistoryToTransactions = (items: readonly PerpsUserHistoryItem[]): PerpsTransaction[] =>
  items
    .filter(({ status }) => status === 'completed')
    .map(({ id, type, ...item }) => toMoneyRow({ ...item, type, id: `${type}-${id}` }));

export const transformDepositRequestsToTransactions = (requests: readonly PerpsDepositRequest[]): PerpsTransaction[] =>
  requests
    .filter(({ status }) => status === 'completed')
    .map(({ id, timestamp, amount, asset, txHash, status }) =>
      toMoneyRow({
        ...{ timestamp, amount, asset, txHash, status },
        id: `deposit-${id}`,
        type: 'deposit',
        hasAmount: amount !== '0' && amount !== '0.00',
      }),
    );

export const transformWithdrawalRequestsToTransactions = (
  requests: readonly Pick<PerpsWithdrawalRequest, 'id' | 'timestamp' | 'amount' | 'asset' | 'txHash' | 'status'>[],
): PerpsTransaction[] =>
  requests.map(({ id, timestamp, amount, asset, txHash, status }) =>
    toMoneyRow({
      ...{ id, timestamp, amount, asset, txHash, status },
      type: 'withdrawal',
      hasAmount: !read(amount).isZero(),
      amountNumber: -read(amount).toNumber(),
    }),
  );

const STATUS_OF_TRANSACTION: Partial<Record<TransactionStatus, 'completed' | 'failed'>> = {
  [TransactionStatus.confirmed]: 'completed',
  [TransactionStatus.failed]: 'failed',
  [TransactionStatus.dropped]: 'failed',
  [TransactionStatus.rejected]: 'failed',
};

type WalletRecord = Pick<TransactionMeta, 'id' | 'status' | 'time' | 'hash' | 'txParams' | 'nestedTransactions'>;

function readWalletRecord({ status, time = 0, hash, txParams, nestedTransactions = [] }: WalletRecord) {
  const paid = [txParams, ...nestedTransactions].map(({ data }) => decodeUsdcTransfer(data)).find(Boolean);
  return {
    timestamp: time,
    amount: toCents(read(paid?.amount)),
    asset: USDC_SYMBOL,
    txHash: hash,
    status: STATUS_OF_TRANSACTION[status] ?? ('pending' as const),
  };
}

/** Deposits from the wallet's own transactions. */
export const transformWalletPerpsDepositsToTransactions = (records: readonly WalletRecord[]): PerpsTransaction[] =>
  records.map((record) => {
    const money = readWalletRecord(record);
    const hasAmount = Number(money.amount) > 0;
    return toMoneyRow({ ...money, id: `wallet-deposit-${record.id}`, type: 'deposit', hasAmount });
  });

export const walletPerpsWithdrawalsToRequests = (records: readonly WalletRecord[]) =>
  records.map((record) => ({ id: `wallet-withdrawal-${record.id}`, ...readWalletRecord(record) }));

const ORDER_STATUS: readonly [RegExp, Status: string, StatusType][] = [
  [/^filled/, Status.Filled, StatusType.Filled],
  [/reject/, Status.Rejected, StatusType.Canceled],
  [/cancel/, Status.Canceled, StatusType.Canceled],
  [/trigger/, Status.Triggered, StatusType.Filled],
  [/queue/, Status.Queued, StatusType.Pending],
];

/** Orders with their filled sizes. */
export function transformOrdersToTransactions(
  orders: readonly PerpsOrder[],
  filledSizes: ReadonlyMap<string, BigNumber>,
): PerpsTransaction[] {
  const ofPerps = orders.filter(({ symbol }) => !isSpotMarket(symbol));
  return ofPerps.map((order) => {
    const { orderId, symbol, timestamp, originalSize, size, orderType, price, status } = order;
    const known = ORDER_STATUS.find(([pattern]) => pattern.test(status.toLowerCase()));
    const whole = originalSize || size;
    const label = formatOrderLabel(order);
    return {
      id: `order-${orderId}`,
      type: 'order',
      category: 'order',
      title: label,
      subtitle: describeOrderSize(whole, symbol),
      timestamp,
      asset: symbol,
      kind: getOrderKind(order),
      order: {
        text: known?.[1] ?? Status.Open,
        statusType: known?.[2] ?? StatusType.Pending,
        size: whole,
        filled: (filledSizes.get(orderId) ?? read(order.filledSize)).toFixed(),
        // The exchange's price for a market order is only the worst one that was allowed.
        ...(orderType === 'limit' && Number(price) > 0 && { price }),
        label,
      },
    };
  });
}

/** The filled size of each order. */
export function sumFilledSizes(fills: readonly PerpsOrderFill[]): Map<string, BigNumber> {
  const sums = new Map<string, BigNumber>();
  for (const { orderId, size } of fills) {
    if (orderId) sums.set(orderId, (sums.get(orderId) ?? new BigNumber(0)).plus(read(size)));
  }
  return sums;
}

function getFillType({ liquidation, detailedOrderType = '', direction }: PerpsOrderFill): FillType {
  if (/deleverag/i.test(direction)) return FillType.AutoDeleveraging;
  if (liquidation || /liquidat/i.test(direction)) return FillType.Liquidation;
  if (detailedOrderType.startsWith('Take Profit')) return FillType.TakeProfit;
  return detailedOrderType.startsWith('Stop') ? FillType.StopLoss : FillType.Standard;
}

const FILL_TITLES = {
  [FillType.Liquidation]: 'perps.transactions.trade.liquidation',
  [FillType.TakeProfit]: 'perps.transactions.trade.take_profit',
  [FillType.StopLoss]: 'perps.transactions.trade.stop_loss',
  [FillType.AutoDeleveraging]: 'perps.transactions.trade.deleveraged',
} as const;

function describeTrade(direction: string, fillType: FillType): string {
  if (fillType !== FillType.Standard) return strings(FILL_TITLES[fillType]);
  const side = strings(/long$/i.test(direction) ? 'perps.market.long_lowercase' : 'perps.market.short_lowercase');
  if (direction.includes('>')) return strings('perps.transactions.trade.turned', { side });
  return strings(/^close/i.test(direction) ? 'perps.transactions.trade.closed' : 'perps.transactions.trade.opened', {
    side,
  });
}

/** The trade's type for Activity. Stop losses, take profits and liquidations count as stop orders that close. */
function getTradeKind(direction: string, fillType: FillType): PerpsActivityKind {
  const side = /long$/i.test(direction) ? 'Long' : 'Short';
  if (fillType !== FillType.Standard) return `stopMarketClose${side}`;
  return /^close/i.test(direction) ? `marketClose${side}` : `market${side}`;
}

/** The order's type for Activity. A reduce-only or trigger order closes a position of the other side. */
function getOrderKind({ orderType, reduceOnly, isTrigger, side }: PerpsOrder): PerpsActivityKind {
  const isClosing = reduceOnly || isTrigger;
  const position = (side === 'buy') === !isClosing ? 'Long' : 'Short';
  if (isTrigger && orderType === 'market') return `stopMarketClose${position}`;
  return `${orderType}${isClosing ? 'Close' : ''}${position}`;
}

/** Creates one row per order and direction, however many fills it had. */
export function transformFillsToTransactions(fills: readonly PerpsOrderFill[]): PerpsTransaction[] {
  const steps = new Map<string, PerpsOrderFill[]>();
  for (const fill of fills) {
    if (isSpotMarket(fill.symbol)) continue;
    const key = `${fill.orderId}-${fill.direction}`;
    steps.set(key, [...(steps.get(key) ?? []), fill]);
  }
  return [...steps].map(([key, parts]) => {
    const [latest] = parts as [PerpsOrderFill, ...PerpsOrderFill[]];
    const sum = (amountOf: (fill: PerpsOrderFill) => BigNumber) =>
      parts.reduce((total, fill) => total.plus(amountOf(fill)), new BigNumber(0));
    const size = sum((fill) => read(fill.size));
    const fee = sum((fill) => read(fill.fee));
    const pnl = sum((fill) => read(fill.pnl));
    const worth = sum((fill) => read(fill.size).times(read(fill.price)));
    const fillType = getFillType(latest);
    const isOpening = /^open/i.test(latest.direction);
    const result = pnl.minus(fee);
    return {
      id: `trade-${key}`,
      type: 'trade',
      category: 'trade',
      title: describeTrade(latest.direction, fillType),
      subtitle: describeCoins(size.toFixed(), latest.symbol),
      timestamp: latest.timestamp,
      asset: latest.symbol,
      kind: getTradeKind(latest.direction, fillType),
      fill: {
        amount: writeDollars(toCents(result), result.gte(0)),
        isPositive: result.gte(0),
        fillType,
        size: size.toFixed(),
        price: size.isZero() ? latest.price : worth.div(size).toFixed(),
        fee: fee.toFixed(),
        ...(!isOpening && { pnl: pnl.toFixed() }),
      },
    };
  });
}

/** Merges both lists, newest first. Details that only the older record has are kept. */
export function mergeOrderFills(
  baseFills: readonly PerpsOrderFill[],
  newerFills: readonly PerpsOrderFill[],
): PerpsOrderFill[] {
  const keyOf = ({ orderId, timestamp, size, price, tradeId }: PerpsOrderFill) =>
    [orderId, timestamp, size, price, ...(tradeId ? [tradeId] : [])].join('-');
  const merged = new Map(baseFills.map((fill) => [keyOf(fill), fill]));
  for (const fill of newerFills) {
    const known = merged.get(keyOf(fill));
    const keepsType = known?.detailedOrderType && !fill.detailedOrderType;
    merged.set(keyOf(fill), {
      ...fill,
      ...(keepsType && { detailedOrderType: known.detailedOrderType }),
      ...(keepsType && known.liquidation && !fill.liquidation && { liquidation: known.liquidation }),
    });
  }
  return [...merged.values()].sort((one, other) => other.timestamp - one.timestamp);
}

/**
 * Keeps the first row of each id. A deposit recorded by the exchange is not listed again from the wallet's
 * transactions.
 */
export function removeDuplicates(rows: readonly PerpsTransaction[]): PerpsTransaction[] {
  const ids = new Set<string>();
  const hashes = new Set<string>();
  return rows.filter(({ id, timestamp, depositWithdrawal }) => {
    // The exchange writes zeros when it has no transaction hash.
    const hash = /[1-9a-f]/i.exec(depositWithdrawal?.txHash?.slice(2) ?? '') && depositWithdrawal?.txHash;
    const key = `${id}-${timestamp}`;
    if (ids.has(key) || (hash && hashes.has(hash))) return false;
    ids.add(key);
    if (hash) hashes.add(hash);
    return true;
  });
}
