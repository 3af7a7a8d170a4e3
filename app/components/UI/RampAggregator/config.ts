import { SECOND } from '~/constants/time';
import { buildSettings } from '~/platform/build-settings';

/** How often quotes are asked for before the user has to say that they are still there, and how long each lives. */
export const POLLING_CYCLES = 6;
export const POLLING_INTERVAL = 20 * SECOND;

/** Where providers lead back to. The app knows the address and never opens it. */
export const getCallbackBaseUrl = (): string => `${buildSettings.aggregatorRegionsUrl}/regions/fake-callback`;
