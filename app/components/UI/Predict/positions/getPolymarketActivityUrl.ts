import { POLYMARKET_PROVIDER_ID, type PredictActivityRecord } from '@nembra/predict-controller';
import { buildSettings } from '~/platform/build-settings';

/** The web page of an entry's market. Only the first venue has such pages. */
export function getPolymarketActivityUrl({
  providerId,
  slug,
  eventSlug = slug,
}: Pick<PredictActivityRecord, 'providerId' | 'slug' | 'eventSlug'>): string | undefined {
  if (providerId !== POLYMARKET_PROVIDER_ID) return undefined;
  const site = buildSettings.polymarketSiteUrl;
  return eventSlug ? `${site}/event/${encodeURIComponent(eventSlug)}` : site;
}
