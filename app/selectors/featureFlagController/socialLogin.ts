import { createSelector } from 'reselect';
import { FeatureFlagNames, getFeatureFlagValue } from '~/util/remoteFeatureFlag';
import { selectRemoteFeatureFlags } from './index';

export const TELEGRAM_LOGIN_ENABLED_FLAG_NAME = FeatureFlagNames.telegramLoginEnabled;
export const DEFAULT_TELEGRAM_LOGIN_ENABLED = false;
export const DEFAULT_GOOGLE_LOGIN_IOS_UNSUPPORTED_BLOCKING_ENABLED = false;

const createFlagSelector = (name: string, fallback: boolean) =>
  createSelector([selectRemoteFeatureFlags], (flags) =>
    getFeatureFlagValue(undefined, Object.hasOwn(flags, name) ? Boolean(flags[name]) : fallback),
  );

export const selectTelegramLoginEnabled = createFlagSelector(
  TELEGRAM_LOGIN_ENABLED_FLAG_NAME,
  DEFAULT_TELEGRAM_LOGIN_ENABLED,
);

/**
 * Whether a wallet can be restored with a Telegram login. On a new phone the flags may not have arrived yet, and that
 * must lock nobody out.
 */
export const selectTelegramRestoreEnabled = createFlagSelector(TELEGRAM_LOGIN_ENABLED_FLAG_NAME, true);

/** Whether the Google login is blocked on old iOS versions. Otherwise the user is only warned. */
export const selectGoogleLoginIosUnsupportedBlockingEnabled = createFlagSelector(
  FeatureFlagNames.googleLoginIosUnsupportedBlockingEnabled,
  DEFAULT_GOOGLE_LOGIN_IOS_UNSUPPORTED_BLOCKING_ENABLED,
);
