import { createFormatters, type Formatters } from '@nembra/activity-formatting';
import { getLocaleLanguageCode } from '~/locales/i18n';
import { useTexts } from '~/locales/useTexts';

let kept: { code: string; formatters: Formatters } | undefined;

/** The formatters of amounts for the current language; the same set until the language changes. */
export function getFormatters(): Formatters {
  const code = getLocaleLanguageCode();
  if (kept?.code !== code) kept = { code, formatters: createFormatters({ locale: code }) };
  return kept.formatters;
}

/** The same for a screen, which is drawn again when the language changes. */
export function useFormatters(): Formatters {
  useTexts();
  return getFormatters();
}
