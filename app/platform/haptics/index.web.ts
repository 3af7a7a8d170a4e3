/*
 * Accepts each feel and does nothing, so callers need no platform check.
 */
import type { Haptics } from './types';

export type { HapticFeel, Haptics } from './types';

export const haptics: Haptics = { play: () => undefined };
