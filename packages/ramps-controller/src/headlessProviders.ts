import type { RemoteFeatureFlagControllerState } from '@nembra/remote-feature-flag-controller';

export const MONEY_HEADLESS_ALL_PROVIDERS_FLAG_KEY = 'moneyHeadlessAllProviders';
export const HEADLESS_ALL_PROVIDERS_FEATURE_VERSION = '1';

type FlagState = Partial<Pick<RemoteFeatureFlagControllerState, 'remoteFeatureFlags' | 'localOverrides'>>;

/** Whether a purchase without the buy screens may use all providers, or only the native one. */
export function isHeadlessAllProvidersEnabled(flagState: FlagState | undefined): boolean {
  const value = readFlag(flagState);
  return value === true || isEnabledPayload(value);
}

/** The providers allowed for such purchases; undefined if all are. */
export function getHeadlessProviderAllowlist(flagState: FlagState | undefined): string[] | undefined {
  const value = readFlag(flagState);
  if (!isEnabledPayload(value) || !Array.isArray(value.providerIds)) return undefined;
  const ids = value.providerIds
    .filter((id): id is string => typeof id === 'string')
    .map((id) => id.trim())
    .filter(Boolean);
  return ids.length > 0 ? ids : undefined;
}

export function readFlag(flagState: FlagState | undefined, key = MONEY_HEADLESS_ALL_PROVIDERS_FLAG_KEY): unknown {
  return { ...flagState?.remoteFeatureFlags, ...flagState?.localOverrides }[key];
}

function isEnabledPayload(value: unknown): value is { providerIds?: unknown } {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return false;
  const { enabled, featureVersion } = value as Record<string, unknown>;
  return enabled === true && featureVersion === HEADLESS_ALL_PROVIDERS_FEATURE_VERSION;
}
