export type SecurityState = {
  allowLoginWithRememberMe: boolean;
  /** Null until the user has chosen. */
  dataCollectionForMarketing: boolean | null;
  isNFTAutoDetectionModalViewed: boolean;
  osAuthEnabled: boolean;
};
