import type { SettingsState } from '~/reducers/settings/types';

export const SET_SETTINGS = 'SET_SETTINGS';
export const TOGGLE_BASIC_FUNCTIONALITY = 'TOGGLE_BASIC_FUNCTIONALITY';

const setSettings = (settings: Partial<SettingsState>) => ({ type: SET_SETTINGS, settings }) as const;

export const setSearchEngine = (searchEngine: string) => setSettings({ searchEngine });
/** "ETH" shows the network's own currency first, anything else the fiat value. */
export const setPrimaryCurrency = (primaryCurrency: string) => setSettings({ primaryCurrency });
export const setAvatarAccountType = (avatarAccountType: SettingsState['avatarAccountType']) =>
  setSettings({ avatarAccountType });
export const setHideZeroBalanceTokens = (hideZeroBalanceTokens: boolean) => setSettings({ hideZeroBalanceTokens });
export const setHapticsEnabled = (hapticsEnabled: boolean) => setSettings({ hapticsEnabled });
export const setShowHexData = (showHexData: boolean) => setSettings({ showHexData });
export const setShowFiatOnTestnets = (showFiatOnTestnets: boolean) => setSettings({ showFiatOnTestnets });
export const setDeepLinkModalDisabled = (deepLinkModalDisabled: boolean) => setSettings({ deepLinkModalDisabled });
export const setPerpsChartPreferences = (perpsChartPreferences: SettingsState['perpsChartPreferences']) =>
  setSettings({ perpsChartPreferences });
/** Takes milliseconds; pickers hand them over as text. */
export const setLockTime = (lockTime: number | string) => setSettings({ lockTime: Number(lockTime) });
/**
 * Dispatched when the settings can't be read. Outside services then count as switched off, because the user may have
 * switched them off.
 */
export const settingsUnread = () => setSettings({ basicFunctionalityEnabled: false, areUnread: true });
/** Switches basic functionality on or off. While it is off, the app makes no unnecessary outside requests. */
export const toggleBasicFunctionality = (basicFunctionalityEnabled: boolean) =>
  ({ type: TOGGLE_BASIC_FUNCTIONALITY, basicFunctionalityEnabled }) as const;
