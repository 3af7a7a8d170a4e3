/*
 * Has nothing to hide in the browser, so `hide` resolves at once.
 */
import type { SplashScreen } from './types';

export type { SplashScreen } from './types';

export const splashScreen: SplashScreen = { hide: async () => undefined };
