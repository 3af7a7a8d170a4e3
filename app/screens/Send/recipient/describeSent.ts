import { locale, strings } from '~/locales/i18n';
import { formatAmountMaxPrecision } from '~/util/amounts';
import type { SendAmount } from '../SendContext';
import type { SendAsset } from '../types';

export function describeSent(asset: SendAsset | undefined, amount: SendAmount | undefined): string {
  if (!amount) return asset?.name ?? strings('token.unknown');
  const symbol = asset?.symbol ?? asset?.name ?? '';
  if (amount.maxValueMode) return strings('send.all_of', { symbol });
  return `${formatAmountMaxPrecision(locale, amount.value)} ${symbol}`;
}
