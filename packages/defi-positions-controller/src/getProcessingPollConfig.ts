import { isObject } from '@nembra/primitives';
import type { DeFiPositionsControllerV2Messenger } from './types';

const DEFAULTS = { maxAttempts: 5, pollInterval: 5_000 };

/**
 * How often, and at what interval in milliseconds, positions are requested again while the service is still processing
 * them.
 */
export function getProcessingPollConfig(messenger: Pick<DeFiPositionsControllerV2Messenger, 'call'>): typeof DEFAULTS {
  const { defiControllerV2 } = messenger.call('RemoteFeatureFlagController:getState').remoteFeatureFlags;
  const { maxAttempts, pollInterval } = isObject(defiControllerV2) ? defiControllerV2 : {};
  const isUsable = (value: unknown): value is number => Number.isFinite(value) && Number(value) > 0;
  return {
    maxAttempts: isUsable(maxAttempts) ? Math.floor(maxAttempts) : DEFAULTS.maxAttempts,
    pollInterval: isUsable(pollInterval) ? pollInterval : DEFAULTS.pollInterval,
  };
}
