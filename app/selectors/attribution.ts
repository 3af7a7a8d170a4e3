import { createSelector } from 'reselect';
import { ReduxService } from '~/core/redux/ReduxService';
import { ATTRIBUTION_DEFAULT_TTL_MS, type AttributionRecord } from '~/reducers/attribution';
import type { RootState } from '~/store/types';

const FIELDS = ['utm_source', 'utm_medium', 'utm_campaign', 'utm_term', 'utm_content', 'attribution_id'] as const;

export const selectAttributionRecord = (state: RootState) => state.attribution.attribution;

/** Null until the user has been asked. */
export const selectMarketingConsent = (state: RootState) => state.security.dataCollectionForMarketing;

export const selectWalletSetupCompletedAttributionAnalyticsProps = createSelector(
  [selectAttributionRecord, selectMarketingConsent],
  (record, marketingConsent) => getWalletSetupCompletedAttributionAnalyticsProps(record, marketingConsent),
);

/** Reads the attribution from the store, for events that are sent outside of components. */
export const getWalletSetupAttributionPropsFromStore = (marketingConsent: boolean | null) =>
  getWalletSetupCompletedAttributionAnalyticsProps(
    selectAttributionRecord(ReduxService.store.getState()),
    marketingConsent,
  );

/** The campaign's properties for analytics. Empty without the user's consent, or if the record is too old. */
export function getWalletSetupCompletedAttributionAnalyticsProps(
  record: AttributionRecord | null,
  marketingConsent: boolean | null,
  now = Date.now(),
): Record<string, string> {
  if (marketingConsent !== true || !record || now - record.capturedAt > ATTRIBUTION_DEFAULT_TTL_MS) return {};
  return Object.fromEntries(FIELDS.map((field) => [field, record[field]?.trim()]).filter(([, value]) => value));
}
