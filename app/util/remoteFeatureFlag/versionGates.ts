import { isVersionAtLeast, isVersionGateOpen } from '@nembra/remote-feature-flag-controller';
import { appInfo } from '~/platform/app-info';
import { isRemoteFeatureFlagOverrideActivated } from './client';

/**
 * Whether a version-gated flag, `{ enabled, minimumVersion }` or that object in `value`, is on for this app. Undefined
 * for any other shape: each feature has its own default.
 */
export function validatedVersionGatedFeatureFlag(flag: unknown): boolean | undefined {
  return isRemoteFeatureFlagOverrideActivated ? undefined : isVersionGateOpen(flag, appInfo.version);
}

export function hasMinimumRequiredVersion(minimumVersion: string | undefined): boolean {
  return isVersionAtLeast(appInfo.version, minimumVersion);
}

/**
 * The version gate of Stellar accounts. Unlike other gates, it accepts any truthy `enabled`, but no flag in `value`.
 */
export function isStellarAccountsFeatureEnabled(flag: unknown): boolean {
  if (!flag || !appInfo.version) return false;
  if (typeof flag === 'boolean') return flag;
  if (typeof flag !== 'object') return false;
  const { enabled, minimumVersion } = flag as { enabled?: unknown; minimumVersion?: unknown };
  return Boolean(enabled) && typeof minimumVersion === 'string' && hasMinimumRequiredVersion(minimumVersion);
}
