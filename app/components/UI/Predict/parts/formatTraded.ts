import { strings } from '~/locales/i18n';
import { formatCompactUsd } from '~/util/amounts';

/** The volume of a market, such as "$4.20M traded". */
export const formatTraded = (volume: number): string =>
  strings('predict.card.traded', { amount: formatCompactUsd(Math.round(volume)) });
