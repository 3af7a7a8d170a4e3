/*
 * Lists the market categories that can be tabs, each with a key and the key of its label. Hot and
 * Wimbledon stand apart from the base tabs but are part of the full list.
 */
import type { TextKey } from '~/locales/i18n';

export type PredictTab = { key: string; labelKey: TextKey };

/** The keys are the venue's market categories. */
export const PREDICT_BASE_TABS: readonly PredictTab[] = [
  { key: 'trending', labelKey: 'predict.category.trending' },
  { key: 'ending-soon', labelKey: 'predict.category.ending_soon' },
  { key: 'new', labelKey: 'predict.category.new' },
  { key: 'sports', labelKey: 'predict.category.sports' },
  { key: 'crypto', labelKey: 'predict.category.crypto' },
  { key: 'politics', labelKey: 'predict.category.politics' },
];
export const PREDICT_HOT_TAB: PredictTab = { key: 'hot', labelKey: 'predict.category.hot' };
export const PREDICT_WIMBLEDON_TAB: PredictTab = { key: 'wimbledon', labelKey: 'predict.category.wimbledon' };
export const PREDICT_ALL_TABS = [...PREDICT_BASE_TABS, PREDICT_HOT_TAB, PREDICT_WIMBLEDON_TAB];

/**
 * Checks against the full list, so 'hot' and 'wimbledon' pass as well. Values that are not strings
 * match no key.
 */
export const isPredictTabKey = (value: unknown): value is string => PREDICT_ALL_TABS.some(({ key }) => key === value);
