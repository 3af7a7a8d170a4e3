import type { CardProviderId } from '@nembra/card-controller';
import { KestlyticsEvents } from '~/core/Analytics';
import { AnalyticsEventBuilder, type AnalyticsProperties, analytics } from '~/util/analytics';
import { withCardProvider } from '~/util/card';

type CardEventName = Extract<keyof typeof KestlyticsEvents, `CARD_${string}`>;

export function trackCardEvent(
  name: CardEventName,
  providerId: CardProviderId | null,
  properties?: AnalyticsProperties,
): void {
  const event = AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents[name]);
  analytics.trackEvent(event.addProperties(withCardProvider(providerId, properties)).build());
}

/** Reports the press of a control. `action` is one of `CardActions`. */
export const trackCardButton = (providerId: CardProviderId | null, properties: AnalyticsProperties) =>
  trackCardEvent('CARD_BUTTON_CLICKED', providerId, properties);
