/*
 * Reads the user's display and behaviour settings from the Redux settings slice, giving some of
 * them a definite value when nothing is stored.
 */
import { PrimaryCurrency } from '~/constants/primaryCurrency';
import type { RootState } from '~/store/types';

export const selectLockTime = (state: RootState) => state.settings.lockTime;
export const selectShowFiatInTestnets = (state: RootState) => state.settings.showFiatOnTestnets;
export const selectPrimaryCurrency = (state: RootState) => state.settings.primaryCurrency;
export const selectIsNativeFirst = (state: RootState) => selectPrimaryCurrency(state) === PrimaryCurrency.Native;
/**
 * Boolean turns a missing setting into false, so this stays off until it is switched on.
 */
export const selectShowHexData = (state: RootState) => Boolean(state.settings.showHexData);
export const selectBasicFunctionalityEnabled = (state: RootState) => state.settings.basicFunctionalityEnabled;
export const selectHideZeroBalanceTokens = (state: RootState) => Boolean(state.settings.hideZeroBalanceTokens);
export const selectDeepLinkModalDisabled = (state: RootState) => Boolean(state.settings.deepLinkModalDisabled);
/**
 * On by default: only a stored false disables it, so undefined gives true.
 */
export const selectHapticsEnabled = (state: RootState) => state.settings.hapticsEnabled !== false;
/**
 * The slice itself may be absent, and only a literal true counts.
 */
export const selectQxPayDebugEnabled = (state: RootState) => state.experimentalSettings?.qxPayDebugEnabled === true;
export const selectAvatarAccountType = (state: RootState) => state.settings.avatarAccountType ?? 'Nembricon';
