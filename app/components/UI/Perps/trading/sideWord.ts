import { strings } from '~/locales/i18n';

export const sideWord = (isLong: boolean) =>
  strings(isLong ? 'perps.market.long_lowercase' : 'perps.market.short_lowercase');
