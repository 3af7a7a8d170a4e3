export type SecurityState = {
  allowLoginWithRememberMe: boolean;
  /** Null until the user has decided. */
  dataCollectionForMarketing: boolean | null;
  isNFTAutoDetectionModalViewed: boolean;
  osAuthEnabled: boolean;
};
