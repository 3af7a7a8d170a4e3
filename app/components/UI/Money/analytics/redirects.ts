/*
 * Derives extra analytics properties: the kind of a redirect target from its name, and a button's
 * label in both the current language and English. The kind is found by searching the fixed names
 * from the constants in order, and withRedirectType adds it to a set of properties.
 */
import { englishText, strings, type TextKey } from '~/locales/i18n';
import type { AnalyticsProperties } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { BOTTOM_SHEET_NAMES, MONEY_URLS, REDIRECT_TARGETS_TYPES, SCREEN_NAMES } from './constants';

type RedirectTargetType = (typeof REDIRECT_TARGETS_TYPES)[keyof typeof REDIRECT_TARGETS_TYPES];

// A name may be in two of these sets; the first match counts.
const TARGETS: [names: ReadonlySet<string>, type: RedirectTargetType][] = [
  [new Set(Object.values(SCREEN_NAMES)), REDIRECT_TARGETS_TYPES.SCREEN],
  [new Set(Object.values(BOTTOM_SHEET_NAMES)), REDIRECT_TARGETS_TYPES.BOTTOM_SHEET],
  [new Set(Object.values(MONEY_URLS)), REDIRECT_TARGETS_TYPES.EXTERNAL_BROWSER],
];

/** The kind of target that a press opens. */
export function resolveRedirectTargetType(target: string): RedirectTargetType | undefined {
  const type = TARGETS.find(([names]) => names.has(target))?.[1];
  // An unknown target is logged and not thrown, so a forgotten name costs the report one property
  // and does not break the press.
  if (!type) {
    AppLogger.error(
      new Error(`[moneyAnalytics] No redirect_target_type for target: ${target}`),
      'A report of the money screens lacks a property',
    );
  }
  return type;
}

/**
 * The English text does not vary with the user's language, so presses of one button can be counted
 * together.
 */
export const resolveTrackingLabel = (labelKey: TextKey) => ({
  label_localized: strings(labelKey),
  label_en: englishText(labelKey),
});

export function withRedirectType(properties: AnalyticsProperties): AnalyticsProperties {
  const { redirect_target: target } = properties;
  // Properties without a text target come back as the same object, and no error is logged for
  // them.
  if (typeof target !== 'string') return properties;
  // Makes a copy and leaves the caller's object unchanged. For an unknown target the added
  // property is undefined.
  return { ...properties, redirect_target_type: resolveRedirectTargetType(target) };
}
