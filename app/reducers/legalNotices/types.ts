export type LegalNoticesState = {
  isPna25Acknowledged: boolean;
  newPrivacyPolicyToastClickedOrClosed: boolean;
  newPrivacyPolicyToastShownDate: number | null;
};
