import { type RampsOrder, RampsOrderStatus, type RampsProvider } from '@nembra/ramps-controller';
import { FIAT_ORDER_PROVIDERS, FIAT_ORDER_STATES } from '~/constants/on-ramp';
import type { FiatOrder } from '~/reducers/fiatOrders';

export type CompletedOrder = { providerId: string; completedAt: number };

const NATIVE_ORDERS: readonly string[] = [FIAT_ORDER_PROVIDERS.DEPOSIT, FIAT_ORDER_PROVIDERS.TRANSAK];
const ORDERS_WITH_PROVIDER: readonly string[] = [FIAT_ORDER_PROVIDERS.AGGREGATOR, FIAT_ORDER_PROVIDERS.RAMPS_V2];

export function completedOrdersFromFiatOrders(fiatOrders: readonly FiatOrder[]): CompletedOrder[] {
  return fiatOrders
    .filter(({ state }) => state === FIAT_ORDER_STATES.COMPLETED)
    .flatMap(({ provider, data, createdAt }) => {
      const { provider: own } = Object(data) as { provider?: { id?: string } };
      const isNative = NATIVE_ORDERS.includes(provider);
      const other = ORDERS_WITH_PROVIDER.includes(provider) ? own?.id : provider;
      const providerId = isNative ? FIAT_ORDER_PROVIDERS.TRANSAK : other;
      return providerId ? [{ providerId, completedAt: createdAt }] : [];
    });
}

export function completedOrdersFromRampsOrders(rampsOrders: readonly RampsOrder[]): CompletedOrder[] {
  return rampsOrders.flatMap(({ status, provider, createdAt }) =>
    status === RampsOrderStatus.Completed && provider?.id ? [{ providerId: provider.id, completedAt: createdAt }] : [],
  );
}

/** The provider of the user's last completed order, else the native one. */
export function determinePreferredProvider(
  completedOrders: readonly CompletedOrder[],
  providers: readonly RampsProvider[],
): { provider: RampsProvider; autoSelected: false } | null {
  const latest = completedOrders.reduce<CompletedOrder | undefined>(
    (last, order) => (last && last.completedAt >= order.completedAt ? last : order),
    undefined,
  );
  const latestId = latest?.providerId.toLowerCase();
  const namesOf = ({ id, name }: RampsProvider) => [id.toLowerCase(), name.toLowerCase()];
  const provider =
    providers.find((one) => latestId !== undefined && namesOf(one).includes(latestId)) ??
    providers.find((one) => namesOf(one).some((name) => name.includes('transak')));
  return provider ? { provider, autoSelected: false } : null;
}
