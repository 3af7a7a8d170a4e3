import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { LegalNoticesState } from './types';

/** From this moment the new privacy policy applies. */
export const newPrivacyPolicyDate = new Date('2024-06-18T12:00:00Z');
/** Milliseconds since the epoch. */
export const appStartedAt = Date.now();
export const isPastPrivacyPolicyDate = appStartedAt >= newPrivacyPolicyDate.getTime();

const initialState: LegalNoticesState = {
  isPna25Acknowledged: false,
  newPrivacyPolicyToastClickedOrClosed: false,
  newPrivacyPolicyToastShownDate: null,
};

export const legalNoticesReducer = createSliceReducer<
  LegalNoticesState,
  CreatedActions<typeof import('~/actions/legalNotices')>
>(initialState, {
  STORE_PRIVACY_POLICY_SHOWN_DATE: ({ payload }, { newPrivacyPolicyToastShownDate }) => ({
    newPrivacyPolicyToastShownDate: newPrivacyPolicyToastShownDate ?? payload,
  }),
  STORE_PRIVACY_POLICY_CLICKED_OR_CLOSED: () => ({ newPrivacyPolicyToastClickedOrClosed: true }),
  STORE_PNA25_ACKNOWLEDGED: () => ({ isPna25Acknowledged: true }),
});
