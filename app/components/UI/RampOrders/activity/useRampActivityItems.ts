import { type ActivityItem, type ActivityStatus, toSmallestUnits } from '@nembra/activity-formatting';
import { type CaipChainId, formatChainIdToCaip, getChainIdOfAsset, isSameAddress } from '@nembra/primitives';
import { shallowEqual, useSelector } from 'react-redux';
import { createSelector } from 'reselect';
import type { ActivitySource } from '~/components/UI/Activity';
import { selectSelectedAccountGroupInternalAccounts } from '~/selectors/accountTreeController';
import { getOrders } from '~/selectors/fiatOrders';
import { selectRampsOrders } from '~/selectors/rampsController';
import { selectTransactions } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { type DisplayOrder, extractOrderCode, mergeDisplayOrders } from '~/util/ramps';
import { type OrderFacts, readFiatOrder, readRampsOrder } from '../orderFacts';

export type RampActivityRecord = { entry: DisplayOrder; order: OrderFacts };

const STATUSES: Readonly<Record<string, ActivityStatus>> = {
  COMPLETED: 'success',
  FAILED: 'failed',
  CANCELLED: 'cancelled',
  ID_EXPIRED: 'cancelled',
};

/** Ids of purchases that were a step of a payment. The payment's own item covers them. */
const selectStepCodes = createSelector(
  [selectTransactions],
  (transactions) =>
    transactions.flatMap(({ nembraPay }) =>
      nembraPay?.fiat?.orderId ? [extractOrderCode(nembraPay.fiat.orderId)] : [],
    ),
  { memoizeOptions: { resultEqualityCheck: shallowEqual } },
);

const selectItems = createSelector(
  [getOrders, selectRampsOrders, selectSelectedAccountGroupInternalAccounts, selectStepCodes],
  (legacyOrders, rampsOrders, accounts, stepCodes): readonly ActivityItem[] => {
    // Some unpaid checkouts are also stored as orders, and are left out.
    const placed = legacyOrders.filter(({ excludeFromPurchases }) => !excludeFromPurchases);
    const legacy = new Map(placed.map((order) => [order.id, order]));
    const v2 = new Map(rampsOrders.map((order) => [order.providerOrderId, order]));
    return mergeDisplayOrders(placed, rampsOrders).flatMap((entry) => {
      const [legacyOrder, rampsOrder] = [legacy.get(entry.id), v2.get(entry.id)];
      const order =
        entry.source === 'v2' ? rampsOrder && readRampsOrder(rampsOrder) : legacyOrder && readFiatOrder(legacyOrder);
      const isOwn = order && accounts.some(({ address }) => isSameAddress(address, order.account));
      const isStep = order && stepCodes.includes(order.code);
      return (isOwn && !isStep && mapRampOrder({ entry, order })) || [];
    });
  },
);

/** The purchases and sales of the selected account group. */
export function useRampActivityItems(): ActivitySource {
  return { items: useSelector((state: RootState) => selectItems(state)) };
}

/** Undefined for an order whose chain is not known. */
export function mapRampOrder(record: RampActivityRecord): ActivityItem | undefined {
  const { entry, order } = record;
  const { account, assetId, createdAt, cryptoAmount = '', cryptoSymbol, isSale, status, txHash } = order;
  const chainId = (assetId && getChainIdOfAsset(assetId)) || readChainId(order.chainId);
  if (!chainId) return undefined;
  const outcome = STATUSES[status] ?? 'pending';
  return {
    type: isSale ? 'sell' : 'buy',
    chainId,
    status: outcome,
    timestamp: createdAt,
    id: `order-${entry.source}-${entry.id}`,
    // With the hash, this item replaces the transfer of the same order. An order that has failed must not hide that the
    // crypto was sent.
    ...(txHash && (outcome === 'pending' || outcome === 'success') && { hash: txHash }),
    raw: { type: 'rampOrder', data: record },
    data: {
      from: account,
      token: {
        direction: isSale ? 'out' : 'in',
        ...(cryptoAmount
          ? toSmallestUnits({ amount: cryptoAmount, unit: cryptoSymbol, type: assetId })
          : { symbol: cryptoSymbol, ...(assetId && { assetId }) }),
      },
    },
  };
}

function readChainId(chainId: string | undefined): CaipChainId | undefined {
  try {
    return chainId ? formatChainIdToCaip(chainId) : undefined;
  } catch {
    return undefined;
  }
}
