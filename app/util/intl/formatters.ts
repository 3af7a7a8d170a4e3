import { createFormatters, type Formatters } from '@nembra/activity-formatting';
import { locale } from '~/locales/i18n';
import { useTexts } from '~/locales/useTexts';

let kept: { locale: string; formatters: Formatters } | undefined;

/** The formatters of amounts for the current locale; the same set until it changes. */
export function getFormatters(): Formatters {
  // The region counts: "1,250" is a thousand times as much in Mexico as in Spain.
  if (kept?.locale !== locale) kept = { locale, formatters: createFormatters({ locale }) };
  return kept.formatters;
}

/** The same for a screen, which is drawn again when the language changes. */
export function useFormatters(): Formatters {
  useTexts();
  return getFormatters();
}
