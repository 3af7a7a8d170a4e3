import { localizeLargeNumber } from '@nembra/primitives';
import { strings, type TextKey } from '~/locales/i18n';

const texts = { t: (key: string) => strings(key as TextKey) };

/** "1.23K" for 1234. */
export const abbreviateNumber = (value: number, decimals = 2): string =>
  localizeLargeNumber(texts, value, { includeK: true, decimals });
