import { KestlyticsEvents } from '~/core/Analytics';
import type { PriceAlert } from '~/core/PriceAlerts';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';

/** Analytics reports use these values: add new ones, never change old ones. */
export const PriceAlertAnalytics = {
  TYPE: { PRICE: 'price', PERCENT: 'percent' },
  INTERACTION_TYPE: { CREATED: 'created', UPDATED: 'updated', DELETED: 'deleted' },
} as const;

type Interaction = (typeof PriceAlertAnalytics.INTERACTION_TYPE)[keyof typeof PriceAlertAnalytics.INTERACTION_TYPE];
type Properties = Record<string, string | number | boolean>;

/** Analytics properties that describe the kind of an alert. */
export function getKindProperties(alert: PriceAlert): Properties {
  if (alert.type === 'price') return { alert_type: PriceAlertAnalytics.TYPE.PRICE, alert_currency: alert.currency };
  return {
    alert_type: PriceAlertAnalytics.TYPE.PERCENT,
    alert_period: alert.period,
    alert_direction: alert.direction,
  };
}

export function trackPriceAlert(
  interaction: Interaction,
  asset: { assetId: string; symbol: string },
  properties: Properties,
): void {
  analytics.trackEvent(
    AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.PRICE_ALERT_CREATION_INTERACTION)
      .addProperties({
        interaction_type: interaction,
        asset_id: asset.assetId,
        token_symbol: asset.symbol,
        ...properties,
      })
      .build(),
  );
}
