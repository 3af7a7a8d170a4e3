/*
 * Reads one remote feature flag to decide whether the money account is on, treating a null or
 * undefined result as off.
 */
import type { FeatureFlags } from '@nembra/remote-feature-flag-controller';
import { validatedVersionGatedFeatureFlag } from '~/util/remoteFeatureFlag';

export const MONEY_ENABLE_MONEY_ACCOUNT_FLAG_NAME = 'moneyEnableMoneyAccount';

export const isMoneyAccountEnabled = (remoteFeatureFlags: FeatureFlags): boolean =>
  validatedVersionGatedFeatureFlag(remoteFeatureFlags[MONEY_ENABLE_MONEY_ACCOUNT_FLAG_NAME]) ?? false;
