/*
 * Reads the privacy mode and the currency from the store and returns functions that apply both to
 * amounts.
 */
import { maskOf, SensitiveTextLength } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { useFormatters } from '~/util/intl';

const MASK = maskOf(SensitiveTextLength.Short);

/** Formats values in the user's currency, and masks all amounts in privacy mode. */
export function usePrivateAmounts() {
  const isHidden = useSelector(selectPrivacyMode);
  const currency = useSelector(selectCurrentCurrency);
  const { formatCurrencyWithMinThreshold } = useFormatters();
  return {
    isHidden,
    // Takes finished text, while `formatValue` takes a number. Both return the same mask, so its
    // length tells nothing about the amount.
    hide: (text: string) => (isHidden ? MASK : text),
    formatValue: (value: number) => (isHidden ? MASK : formatCurrencyWithMinThreshold(value, currency)),
  };
}
