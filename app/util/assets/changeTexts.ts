/*
 * Writes price and value changes as signed texts and picks their colours. The sign is written
 * separately and the formatters get the absolute value, so a negative number does not show two
 * minus signs. Table rows treat tiny changes as flat, whereas the text in brackets keeps their
 * sign.
 */
import type { TextColor } from '@nembra/design-system';
import { formatWithThreshold } from '@nembra/primitives';
import { getFormatters } from '../intl';

/** Ends with a space, so that a percentage can follow. */
export function getFormattedAmountChange(amount: number, currency: string): string {
  return `${signOf(amount)}${getFormatters().formatCurrency(Math.abs(amount), currency)} `;
}

/** Takes percent units: 1.5 is "(+1.50%)". */
export function getFormattedPercentageChange(percent: number, locale: string): string {
  return `(${signOf(percent)}${formatPercent(percent, locale)})`;
}

/** Writes a change for a table row: "+1.50%", or "0.00%" for less than 0.01%. */
export function formatSignedPercent(percent: number, locale: string): string {
  return isFlat(percent) ? formatPercent(0, locale) : signOf(percent) + formatPercent(percent, locale);
}

/** The colour of the text of `formatSignedPercent`. */
export const getSignedPercentColor = (percent: number): TextColor => getPercentageTextColor(isFlat(percent), percent);

export function getFormattedValuePrice(value: number, currency: string): string {
  return signOf(value) + getFormatters().formatCurrencyWithMinThreshold(Math.abs(value), currency);
}

export function getPercentageTextColor(neutral: boolean, value: number): TextColor {
  // Zero is neutral even if the caller does not say so, since it is neither a gain nor a loss.
  if (neutral || value === 0) return 'text-alternative';
  return value > 0 ? 'success-default' : 'error-default';
}

/**
 * In percent units and exclusive: 0.004 is flat, 0.01 is not. The text and the colour share this
 * test so that they agree.
 */
const isFlat = (percent: number) => Math.abs(percent) < 0.01;

function formatPercent(percent: number, locale: string): string {
  const options = { style: 'percent', minimumFractionDigits: 2, maximumFractionDigits: 2 } as const;
  // Percent style multiplies by 100, so 1.5 is passed as 0.015, and the threshold 0.0001 stands
  // for 0.01%.
  return formatWithThreshold(Math.abs(percent) / 100, 0.0001, locale, options);
}

function signOf(value: number): string {
  // Zero counts as positive, which gives "+0.00%".
  return value >= 0 ? '+' : '-';
}
