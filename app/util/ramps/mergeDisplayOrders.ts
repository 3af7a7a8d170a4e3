import { getInternalOrderCode, type RampsOrder, RampsOrderStatus } from '@nembra/ramps-controller';

type LegacyOrder = { id: string; createdAt: number };
/** `id` is a legacy order's `id`, or a v2 order's `providerOrderId`. */
export type DisplayOrder = { source: 'legacy' | 'v2'; id: string };

/** Merges both lists of orders, newest first. An order in both lists is shown once; unpaid checkouts are left out. */
export function mergeDisplayOrders(
  legacyOrders: readonly LegacyOrder[],
  rampsOrders: readonly Pick<RampsOrder, 'id' | 'providerOrderId' | 'createdAt' | 'status' | 'excludeFromPurchases'>[],
): DisplayOrder[] {
  const placed = rampsOrders.filter(
    ({ status, excludeFromPurchases }) => status !== RampsOrderStatus.Precreated && !excludeFromPurchases,
  );
  const codes = new Set(placed.map(getInternalOrderCode));
  const entries = [
    ...placed.map(({ providerOrderId, createdAt }) => ({ source: 'v2' as const, id: providerOrderId, createdAt })),
    ...legacyOrders
      .filter(({ id }) => !codes.has(getInternalOrderCode(id)))
      .map(({ id, createdAt }) => ({ source: 'legacy' as const, id, createdAt })),
  ];
  return entries.sort((one, other) => other.createdAt - one.createdAt).map(({ source, id }) => ({ source, id }));
}
