import { SECOND } from '~/constants/time';
import { buildSettings } from '~/platform/build-settings';

/**
 * How often quotes are updated before the user has to confirm that they are still there, and how long each is valid.
 */
export const POLLING_CYCLES = 6;
export const POLLING_INTERVAL = 20 * SECOND;

/** The address to which providers return. The app detects it, but never loads it. */
export const getCallbackBaseUrl = (): string => `${buildSettings.aggregatorRegionsUrl}/regions/fake-callback`;
