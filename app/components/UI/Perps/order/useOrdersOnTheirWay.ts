import type { PerpsOrderParams } from '@nembra/perps-controller';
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
  /** The money was for an order that the wallet no longer has, for example after a restart. */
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
    ...records.filter(({ deposit }) => !deposit || isPaid(deposit)),
    ...deposits.map(({ id, amount, order }) => {
      const record = order === 'waiting' ? records.find(({ deposit }) => deposit?.id === id) : undefined;
      return { ...record, dollars: amount, hasLostOrder: order !== undefined && !record };
    }),
  ].filter(({ order }) => !order || order.symbol === symbol);
}
