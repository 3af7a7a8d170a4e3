import { localizeLargeNumber } from '@nembra/primitives';
import { strings, type TextKey } from '~/locales/i18n';

/** How much has been bet, such as "$4.20M traded". */
export function formatTraded(volume: number): string {
  const texts = { t: (key: string) => strings(key as TextKey) };
  const amount =
    volume >= 1000 ? localizeLargeNumber(texts, volume, { includeK: true, decimals: 1 }) : volume.toFixed();
  return strings('predict.card.traded', { amount: `$${amount.replace('.0', '')}` });
}
