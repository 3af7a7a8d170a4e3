import { cleanLabel } from '@nembra/primitives';
import type { RampsOrder } from '@nembra/ramps-controller';
import { BigNumber } from 'bignumber.js';
import { getProviderSupportUrl, toWebPage } from '~/components/UI/Ramp';
import { strings } from '~/locales/i18n';
import type { FiatOrder } from '~/reducers/fiatOrders';
import { extractOrderCode, getAssetId } from '~/util/ramps';

/** The data of an order that the screens show, whichever service it comes from. */
export type OrderFacts = {
  id: string;
  /** The provider's id of the order. */
  code: string;
  isSale: boolean;
  /** In capitals. A status unknown to the app is shown as "in progress". */
  status: string;
  /** The provider's own text about the status, and about the duration. */
  statusText?: string;
  pendingText?: string;
  createdAt: number;
  /** Undefined until it is known. */
  cryptoAmount?: string;
  cryptoSymbol: string;
  assetId?: string;
  /** The amount paid for a purchase, or paid out for a sale. Undefined until it is known. */
  fiatAmount?: BigNumber;
  fees?: BigNumber;
  /** A currency code such as "USD". */
  currency: string;
  paymentMethod?: string;
  provider?: string;
  supportUrl?: string;
  orderUrl?: string;
  /** The user's account. */
  account: string;
  /** In the provider's format. */
  chainId?: string;
  txHash?: string;
};

const LONGEST_SYMBOL = 16;
const LONGEST_NAME = 32;
const LONGEST_WORDS = 200;

type Details = Partial<
  Pick<RampsOrder, 'paymentMethod' | 'provider' | 'statusDescription' | 'timeDescriptionPending' | 'txHash'>
> & { providerOrderLink?: string };

export function readFiatOrder(order: FiatOrder): OrderFacts {
  const data = (order.data ?? {}) as Details & { status?: string };
  return {
    ...readDetails(data),
    id: order.id,
    code: order.id.slice(order.id.lastIndexOf('/') + 1),
    isSale: isSale(order.orderType),
    status: order.state,
    createdAt: order.createdAt,
    cryptoAmount: readAmount(order.cryptoAmount)?.toFixed(),
    cryptoSymbol: cleanLabel(order.cryptocurrency, LONGEST_SYMBOL),
    assetId: readAssetId(order),
    fiatAmount: readAmount(order.amount),
    fees: readAmount(order.fee),
    currency: order.currency,
    account: order.account,
    chainId: order.network,
    txHash: order.sellTxHash ?? data.txHash,
  };
}

export function readRampsOrder(order: RampsOrder): OrderFacts {
  return {
    ...readDetails(order),
    id: order.providerOrderId,
    code: extractOrderCode(order.providerOrderId),
    isSale: isSale(order.orderType),
    status: order.status.toUpperCase(),
    createdAt: order.createdAt,
    cryptoAmount: readAmount(order.cryptoAmount)?.toFixed(),
    cryptoSymbol: cleanLabel(order.cryptoCurrency?.symbol ?? '', LONGEST_SYMBOL),
    assetId: order.cryptoCurrency?.assetId,
    fiatAmount: readAmount(order.fiatAmount),
    fees: readAmount(order.totalFeesFiat),
    currency: order.fiatCurrency?.symbol ?? '',
    account: order.walletAddress,
    chainId: order.network?.chainId,
    txHash: order.txHash,
  };
}

function readAssetId(order: FiatOrder): string | undefined {
  if (order.provider === 'AGGREGATOR') return getAssetId(order.data?.cryptoCurrency);
  return order.provider === 'RAMPS_V2' ? order.data?.cryptoCurrency?.assetId : undefined;
}

/** The two services write the type differently. */
export const isSale = (orderType: string | undefined): boolean => orderType?.toUpperCase() === 'SELL';

function readDetails({ paymentMethod, provider, providerOrderLink, ...data }: Details) {
  const name = cleanLabel(provider?.name ?? '', LONGEST_NAME) || undefined;
  // Marks the provider's text as a quotation, so that it is not mistaken for the wallet's.
  const quote = (words = '') => {
    const text = cleanLabel(words, LONGEST_WORDS);
    const speaker = name ?? strings('ramps_order_details.provider');
    return text ? strings('ramps_order_details.provider_says', { provider: speaker, text }) : undefined;
  };
  return {
    statusText: quote(data.statusDescription),
    pendingText: quote(data.timeDescriptionPending),
    paymentMethod: cleanLabel(paymentMethod?.name ?? '', LONGEST_NAME) || undefined,
    provider: name,
    supportUrl: getProviderSupportUrl(provider),
    orderUrl: toWebPage(providerOrderLink),
  };
}

function readAmount(amount: number | string | undefined): BigNumber | undefined {
  const value = new BigNumber(amount ?? Number.NaN);
  return value.gt(0) ? value : undefined;
}
