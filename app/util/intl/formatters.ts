import { createFormatters, type Formatters } from '@nembra/activity-formatting';
import { locale } from '~/locales/i18n';
import { useTexts } from '~/locales/useTexts';

let kept: { locale: string; formatters: Formatters } | undefined;

/** The formatters for the current locale. The same object is returned until the locale changes. */
export function getFormatters(): Formatters {
  // Use the locale with its region: "1,250" is a thousand times as much in Mexico as in Spain.
  if (kept?.locale !== locale) kept = { locale, formatters: createFormatters({ locale }) };
  return kept.formatters;
}

/** Returns `getFormatters()`, and renders the component again when the language changes. */
export function useFormatters(): Formatters {
  useTexts();
  return getFormatters();
}
