import { createSelector } from 'reselect';
import { ATTRIBUTION_DEFAULT_TTL_MS, type AttributionRecord } from '~/reducers/attribution';
import type { RootState } from '~/store/types';

const FIELDS = ['utm_source', 'utm_medium', 'utm_campaign', 'utm_term', 'utm_content', 'attribution_id'] as const;

export const selectAttributionRecord = (state: RootState) => state.attribution.attribution;

export const selectWalletSetupCompletedAttributionAnalyticsProps = createSelector(
  [selectAttributionRecord, (state: RootState) => state.security.dataCollectionForMarketing],
  (record, marketingConsent) => getWalletSetupCompletedAttributionAnalyticsProps(record, marketingConsent),
);

/** What may be told of the campaign: nothing without the user's consent, and nothing of an old one. */
export function getWalletSetupCompletedAttributionAnalyticsProps(
  record: AttributionRecord | null,
  marketingConsent: boolean | null,
  now = Date.now(),
): Record<string, string> {
  if (marketingConsent !== true || !record || now - record.capturedAt > ATTRIBUTION_DEFAULT_TTL_MS) return {};
  return Object.fromEntries(FIELDS.map((field) => [field, record[field]?.trim()]).filter(([, value]) => value));
}
