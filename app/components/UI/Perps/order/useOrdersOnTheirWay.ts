import { isYoungerThan } from '@nembra/controller-host';
import { ORDER_LIFETIME_MS, type PerpsOrderParams } from '@nembra/perps-controller';
import { useSelector } from 'react-redux';
import { selectPerpsControllerState } from '~/selectors/perpsController';
import { useMoneyOnItsWay } from '../money/PerpsProgressBar';
import { useOrderRecords } from '../trading/orderRecords';
import { readTrader } from '../trading/tradeSteps';

type OnItsWay = {
  /** Absent for money that comes without an order. */
  order?: PerpsOrderParams;
  /** What the user typed for the order, see `readWish`. */
  wish?: string;
  /** The dollars that are still on their way to the perps balance. */
  dollars?: string;
  /** The money was for an order that is not placed any more, for example after a restart. */
  hasLostOrder?: boolean;
};

/** The selected account's orders for a market that are on their way, and all its deposits that are. */
export function useOrdersOnTheirWay(symbol: string): OnItsWay[] {
  const trader = readTrader();
  const records = useOrderRecords().filter((record) => record.trader === trader);
  const requests = useSelector(selectPerpsControllerState)?.depositRequests ?? [];
  const { deposits } = useMoneyOnItsWay();
  const isPaid = (deposit: { id: string }) =>
    requests.some(({ id, order, status }) => id === deposit.id && order === 'waiting' && status === 'completed');
  return [
    ...records.filter(({ deposit, order }) => order.symbol === symbol && (!deposit || isPaid(deposit))),
    ...deposits.map(({ id, amount, order, timestamp }) => {
      const isWaiting = order === 'waiting' && isYoungerThan(ORDER_LIFETIME_MS, timestamp);
      const record = isWaiting ? records.find(({ deposit }) => deposit?.id === id) : undefined;
      return { ...record, dollars: amount, hasLostOrder: order !== undefined && !record };
    }),
  ];
}

/** A reserve in case the price moves before the order is placed. */
export const RESERVE = 1.03;

/** The part of the free balance that orders need besides the deposits that they wait for. */
export const getPromisedDollars = (onTheirWay: readonly OnItsWay[]): number =>
  onTheirWay.reduce((sum, { order, dollars }) => {
    if (!order || !dollars) return sum;
    const { size, currentPrice = 0, leverage = 1 } = order;
    return sum + Math.max(0, (Number(size) * currentPrice * RESERVE) / leverage - Number(dollars));
  }, 0);
