import { isVersionAtLeast, isVersionGateOpen } from '@nembra/remote-feature-flag-controller';
import { appInfo } from '~/platform/app-info';
import { isRemoteFeatureFlagOverrideActivated } from './client';

/**
 * Whether a version-gated flag, `{ enabled, minimumVersion }` or the same wrapped in `value`, is on for this app. Nothing
 * for any other shape: each feature says what holds then.
 */
export function validatedVersionGatedFeatureFlag(flag: unknown): boolean | undefined {
  return isRemoteFeatureFlagOverrideActivated ? undefined : isVersionGateOpen(flag, appInfo.version);
}

/** Whether this app is of a version or above it. */
export function hasMinimumRequiredVersion(minimumVersion: string | undefined): boolean {
  return isVersionAtLeast(appInfo.version, minimumVersion);
}

/** The gate of the Stellar accounts, which takes any truthy `enabled` but no wrapped flag. */
export function isStellarAccountsFeatureEnabled(flag: unknown): boolean {
  if (!flag || !appInfo.version) return false;
  if (typeof flag === 'boolean') return flag;
  if (typeof flag !== 'object') return false;
  const { enabled, minimumVersion } = flag as { enabled?: unknown; minimumVersion?: unknown };
  return Boolean(enabled) && typeof minimumVersion === 'string' && hasMinimumRequiredVersion(minimumVersion);
}
