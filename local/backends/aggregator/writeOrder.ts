/*
 * Turns a booked order into the answer that the wallet reads, using the catalogue's descriptions
 * for provider and currencies.
 */
import { type BookedOrder, rampPaymentMethods } from '../ramps';
import { describeCrypto, describeProvider, listFiat } from './catalogue';

/** An order in the form of the aggregator's API. */
export function writeOrder(order: BookedOrder, dollarRate: number) {
  const { code, provider, asset, status, fiat, direction, fiatAmount, cryptoAmount } = order;
  // The dollar rate is fiat for one dollar, hence the division: 90 at 0.9 gives 100, rounded to
  // cents. The crypto amount is text with at most 8 decimals, so 2 becomes '2.00000000', then '2.'
  // and at last '2'. The hash appears only on completed orders and the deposit wallet only on
  // sales.
  return {
    id: `/providers/${provider.code}/orders/${code}`,
    provider: describeProvider(provider),
    status,
    statusDescription: order.statusDescription,
    orderType: direction === 'buy' ? 'BUY' : 'SELL',
    createdAt: order.createdAt,
    walletAddress: order.wallet,
    fiatAmount,
    fiatAmountInUsd: Math.round((fiatAmount / dollarRate) * 100) / 100,
    totalFeesFiat: order.totalFees,
    cryptoAmount: toText(cryptoAmount, asset.decimals),
    exchangeRate: order.exchangeRate,
    fiatCurrency: listFiat().find(({ id }) => id.endsWith(`/${fiat}`)),
    cryptoCurrency: describeCrypto(asset),
    paymentMethod: rampPaymentMethods.find(({ id }) => id === order.paymentMethod),
    txHash: status === 'COMPLETED' ? order.txHash : undefined,
    depositWallet: direction === 'sell' ? order.depositWallet : undefined,
    providerOrderLink: `https://${provider.code}.example/orders/${code}`,
  };
}

/** All digits of the amount, never with an exponent. */
const toText = (amount: number, decimals: number) =>
  amount
    .toFixed(Math.min(decimals, 8))
    .replace(/(\.\d*?)0+$/, '$1')
    .replace(/\.$/, '');
