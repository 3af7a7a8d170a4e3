/*
 * Maps the app's ids for coins and payment methods to the provider's words and back. Both
 * directions share one table, so a new method is added in one place.
 */
import { BANK_TRANSFER, CARD, findRampAsset, rampAssets } from '../ramps';

/** The provider's names of payment methods. */
const METHODS: Readonly<Record<string, string>> = { [CARD]: 'credit_debit_card', [BANK_TRANSFER]: 'bank_transfer' };

/** Translates the app's ids into the native provider's. Unsupported ones are missing. */
export function translate({ fiatCurrencyId, cryptoCurrencyId, paymentMethod }: Record<string, string>) {
  const asset = cryptoCurrencyId ? findRampAsset(cryptoCurrencyId) : undefined;
  // Keeps the part after the last slash, so a bare name works like a full path. A missing method
  // ends in a key that the table lacks.
  const method = paymentMethod?.slice(paymentMethod.lastIndexOf('/') + 1);
  return {
    fiatCurrency: fiatCurrencyId?.toUpperCase(),
    cryptoCurrency: asset?.symbol,
    network: asset?.network,
    paymentMethod: METHODS[`/payments/${method}`],
  };
}

export function findTranslatedAsset({ cryptoCurrency, network }: { cryptoCurrency: string; network: string }) {
  return rampAssets.find((asset) => asset.symbol === cryptoCurrency && asset.network === network);
}

export function readMethod(word: string | undefined): string {
  // A missing or unknown word counts as the card, so this never fails.
  return Object.entries(METHODS).find(([, translated]) => translated === word)?.[0] ?? CARD;
}
