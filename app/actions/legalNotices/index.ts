export const STORE_PRIVACY_POLICY_SHOWN_DATE = 'STORE_PRIVACY_POLICY_SHOWN_DATE';
export const STORE_PRIVACY_POLICY_CLICKED_OR_CLOSED = 'STORE_PRIVACY_POLICY_CLICKED_OR_CLOSED';
export const STORE_PNA25_ACKNOWLEDGED = 'STORE_PNA25_ACKNOWLEDGED';

/** Takes the time, in milliseconds, at which the notice of the new privacy policy was shown. The first one stays. */
export const storePrivacyPolicyShownDate = (payload: number) =>
  ({ type: STORE_PRIVACY_POLICY_SHOWN_DATE, payload }) as const;
export const storePrivacyPolicyClickedOrClosed = () => ({ type: STORE_PRIVACY_POLICY_CLICKED_OR_CLOSED }) as const;
export const storePna25Acknowledged = () => ({ type: STORE_PNA25_ACKNOWLEDGED }) as const;
