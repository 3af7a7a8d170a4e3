export const AvatarAccountType = { JazzIcon: 'JazzIcon', Blockies: 'Blockies', Nembricon: 'Nembricon' } as const;
export type AvatarAccountType = (typeof AvatarAccountType)[keyof typeof AvatarAccountType];

/** Stored by older versions too, so any field but the first four may be absent. */
export type SettingsState = {
  searchEngine: string;
  primaryCurrency: string;
  /** Milliseconds without use until the app locks: 0 locks at once, -1 never. */
  lockTime: number;
  basicFunctionalityEnabled: boolean;
  avatarAccountType?: AvatarAccountType | null;
  hideZeroBalanceTokens?: boolean;
  hapticsEnabled?: boolean | null;
  showHexData?: boolean;
  showFiatOnTestnets?: boolean;
  deepLinkModalDisabled?: boolean;
  perpsChartPreferences?: { preferredCandlePeriod?: string };
};
