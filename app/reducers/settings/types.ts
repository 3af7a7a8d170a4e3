/** Stored by older versions too, so any field but the first four may be absent. */
export type SettingsState = {
  searchEngine: string;
  primaryCurrency: string;
  /** Milliseconds without use until the app locks: 0 locks at once, -1 never. */
  lockTime: number;
  basicFunctionalityEnabled: boolean;
  /** True in a run that could not read the user's settings, until the user says anew what holds. */
  areUnread?: boolean;
  avatarAccountType?: 'JazzIcon' | 'Blockies' | 'Nembricon' | null;
  hideZeroBalanceTokens?: boolean;
  hapticsEnabled?: boolean | null;
  showHexData?: boolean;
  showFiatOnTestnets?: boolean;
  deepLinkModalDisabled?: boolean;
  perpsChartPreferences?: { preferredCandlePeriod?: string };
};
