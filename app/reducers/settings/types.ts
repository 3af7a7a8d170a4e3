/** The user's settings. Older versions have stored only the first four fields, so all others may be absent. */
export type SettingsState = {
  searchEngine: string;
  primaryCurrency: string;
  /** The idle time in milliseconds until the app locks: 0 locks immediately, -1 never. */
  lockTime: number;
  basicFunctionalityEnabled: boolean;
  /** True if the stored settings could not be read, until basic functionality is switched on or off. */
  areUnread?: boolean;
  avatarAccountType?: 'JazzIcon' | 'Blockies' | 'Nembricon' | null;
  hideZeroBalanceTokens?: boolean;
  hapticsEnabled?: boolean | null;
  showHexData?: boolean;
  showFiatOnTestnets?: boolean;
  deepLinkModalDisabled?: boolean;
  perpsChartPreferences?: { preferredCandlePeriod?: string };
};
