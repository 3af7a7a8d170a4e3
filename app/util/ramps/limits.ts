import type { RampsLimit, RampsProvider } from '@nembra/ramps-controller';
import { strings } from '~/locales/i18n';
import { getFormatters } from '~/util/intl';

type Purchase = {
  provider: RampsProvider | null | undefined;
  fiatCurrency: string | undefined;
  paymentMethodId: string | undefined;
};

export function getProviderBuyLimit({
  provider,
  fiatCurrency,
  paymentMethodId,
}: Purchase): Partial<RampsLimit> | undefined {
  if (!provider || !fiatCurrency || !paymentMethodId) return undefined;
  return provider.limits?.fiat?.[fiatCurrency.toLowerCase()]?.[paymentMethodId];
}

/** Whether a provider's message states its minimum or maximum purchase. */
export const isProviderLimitError = (text: string | undefined): boolean =>
  /\b(minimum|maximum)\s+purchase\s+is\b/i.test(text ?? '');

/** Tells the user that an amount is outside the provider's limits; null if it is not, or if the limits are unknown. */
export function getProviderLimitMessage({
  amount,
  backendError,
  ...purchase
}: Purchase & { amount: number; backendError?: string }): string | null {
  const { minAmount, maxAmount } = (amount > 0 && getProviderBuyLimit(purchase)) || {};
  const write = (limit: number) =>
    getFormatters().formatCurrency(limit, purchase.fiatCurrency ?? '', { currencyDisplay: 'narrowSymbol' });
  if (minAmount !== undefined && amount < minAmount) {
    return strings('fiat_on_ramp.min_purchase_limit', { amount: write(minAmount) });
  }
  if (maxAmount !== undefined && amount > maxAmount) {
    return strings('fiat_on_ramp.max_purchase_limit', { amount: write(maxAmount) });
  }
  return backendError && isProviderLimitError(backendError) ? backendError : null;
}
