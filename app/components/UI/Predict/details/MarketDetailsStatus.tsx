import { Text, TextColor, TextVariant } from '@nembra/design-system';
import { type PredictMarketRecord, PredictMarketStatus } from '@nembra/predict-controller';
import { getLocaleLanguageCode, strings } from '~/locales/i18n';
import { getIntlDateTimeFormatter } from '~/util/intl';
import { formatTraded } from '../parts/formatTraded';

const DAY = { month: 'short', day: 'numeric', year: 'numeric' } as const;

/** When betting ends, and how much has been traded. */
export function MarketDetailsStatus({ market: { status, endDate, volume } }: { market: PredictMarketRecord }) {
  const end = Date.parse(endDate ?? '');
  const date = Number.isNaN(end) ? undefined : getIntlDateTimeFormatter(getLocaleLanguageCode(), DAY).format(end);
  const state =
    status === PredictMarketStatus.CLOSED
      ? strings('predict.market_details.closed')
      : date && strings('predict.market_details.open_until', { date });
  return (
    <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} testID="predict-market-details-status">
      {[state, formatTraded(volume)].filter(Boolean).join(' · ')}
    </Text>
  );
}
