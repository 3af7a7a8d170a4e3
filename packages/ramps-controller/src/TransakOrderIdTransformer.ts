import { lastStep } from './getInternalOrderCode';

export const TransakEnvironment = {
  Production: 'production',
  Staging: 'staging',
  Development: 'development',
} as const;
export type TransakEnvironment = (typeof TransakEnvironment)[keyof typeof TransakEnvironment];

const PREFIX = '/providers/';

/** The native provider's path in the on-ramp API. */
export function getTransakProviderPath(environment: TransakEnvironment): string {
  return `${PREFIX}${environment === TransakEnvironment.Production ? 'transak-native' : 'transak-native-staging'}`;
}

/** Converts between the provider's own order ids and those of the on-ramp API. */
export const TransakOrderIdTransformer = {
  transakOrderIdToDepositOrderId: (orderId: string, environment: TransakEnvironment) =>
    `${getTransakProviderPath(environment)}/orders/${orderId}`,
  depositOrderIdToTransakOrderId: (depositOrderId: string) => lastStep(depositOrderId),
  isDepositOrderId: (id: string) => id.startsWith(PREFIX),
  extractTransakOrderId: (id: string) => (id.startsWith(PREFIX) ? lastStep(id) : id),
};
