import type { SplashScreen } from './types';

export type { SplashScreen } from './types';

/** A browser has none. */
export const splashScreen: SplashScreen = { hide: async () => undefined };
