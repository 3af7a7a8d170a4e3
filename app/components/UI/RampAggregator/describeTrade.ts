import type { CryptoCurrency, FiatCurrency } from '@nembra/on-ramp-sdk';

type Trade = {
  amount: number | string;
  asset: CryptoCurrency;
  fiatCurrency?: FiatCurrency;
  isBuy: boolean;
  paymentMethodId: string | null;
};

/** The common analytics properties of a purchase or a sale. */
export function describeTrade({ amount, asset: { network, symbol }, fiatCurrency, isBuy, paymentMethodId }: Trade) {
  const common = { payment_method_id: paymentMethodId ?? undefined, amount };
  return isBuy
    ? {
        ...common,
        currency_source: fiatCurrency?.symbol,
        currency_destination: symbol,
        currency_destination_symbol: symbol,
        currency_destination_network: network.shortName,
        chain_id_destination: network.chainId,
      }
    : {
        ...common,
        currency_destination: fiatCurrency?.symbol,
        currency_source: symbol,
        currency_source_symbol: symbol,
        currency_source_network: network.shortName,
        chain_id_source: network.chainId,
      };
}
