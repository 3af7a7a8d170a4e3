/*
 * Maps a booked order to the API's response without changing it. The final statuses decide several
 * fields: only a completed order is a success and shows its hash, and an order that is completed,
 * failed, cancelled or expired can no longer be updated.
 */
import { type BookedOrder, rampPaymentMethods } from '../ramps';

/** Converts an order into the on-ramp API's format. */
export function writeOrder(order: BookedOrder) {
  const { code, provider, asset, status, fiat, paymentMethod, region, direction } = order;
  // The id joins provider and order, as in `/providers/abc/orders/123`, and the callback route
  // returns this same form. `paymentMethod` becomes the full entry from the list, or undefined if
  // the order names a method that is not in it.
  return {
    id: `/providers/${provider.code}/orders/${code}`,
    provider: { id: `/providers/${provider.code}`, name: provider.name, environmentType: 'PRODUCTION', links: [] },
    walletAddress: order.wallet,
    status,
    statusDescription: order.statusDescription,
    orderType: direction,
    createdAt: order.createdAt,
    isOnlyLink: false,
    success: status === 'COMPLETED',
    cryptoAmount: order.cryptoAmount,
    fiatAmount: order.fiatAmount,
    cryptoCurrency: { assetId: asset.assetId, symbol: asset.symbol, name: asset.name, decimals: asset.decimals },
    fiatCurrency: { symbol: fiat.toUpperCase(), decimals: 2 },
    exchangeRate: order.exchangeRate,
    networkFees: order.networkFee,
    partnerFees: order.providerFee,
    totalFeesFiat: order.totalFees,
    paymentMethod: rampPaymentMethods.find(({ id }) => id === paymentMethod),
    providerOrderLink: `https://${provider.code}.example/orders/${code}`,
    // Return the hash only once the transfer is mined: before, it can still fail.
    txHash: status === 'COMPLETED' ? (order.txHash ?? '') : '',
    network: { chainId: `eip155:${asset.chainId}`, name: asset.network },
    canBeUpdated: !['COMPLETED', 'FAILED', 'CANCELLED', 'ID_EXPIRED'].includes(status),
    idHasExpired: status === 'ID_EXPIRED',
    excludeFromPurchases: false,
    timeDescriptionPending: '',
    region,
  };
}
