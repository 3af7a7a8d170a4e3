import { hideAsync, preventAutoHideAsync } from 'expo-splash-screen';
import type { SplashScreen } from './types';

export type { SplashScreen } from './types';

// Without this call, the splash screen disappears at the first frame, which is still empty. That is also all that
// happens if the call fails.
preventAutoHideAsync().catch(() => false);

export const splashScreen: SplashScreen = { hide: hideAsync };
