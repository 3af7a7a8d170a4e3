/** The keys of flags that several modules read. */
export const FeatureFlagNames = {
  addDeviceSyncEnabled: 'addDeviceSyncEnabled',
  assetsDefiPositionsEnabled: 'assetsDefiPositionsEnabled',
  complianceEnabled: 'complianceEnabled',
  defiControllerV2: 'defiControllerV2',
  googleLoginIosUnsupportedBlockingEnabled: 'googleLoginIosUnsupportedBlockingEnabled',
  hapticsKillSwitch: 'hapticsKillSwitch',
  ledgerDmk: 'ledgerDmk',
  legacyIosGoogleConfigEnabled: 'legacyIosGoogleConfigEnabled',
  telegramLoginEnabled: 'telegramLoginEnabled',
  tronClaimUnstakedTrxButtonEnabled: 'tronClaimUnstakedTrxButtonEnabled',
} as const;

/** Used for flags that the service does not return. */
export const DEFAULT_FEATURE_FLAG_VALUES = {
  [FeatureFlagNames.assetsDefiPositionsEnabled]: true,
  [FeatureFlagNames.defiControllerV2]: false,
  [FeatureFlagNames.tronClaimUnstakedTrxButtonEnabled]: true,
} as const;
