import { hideAsync, preventAutoHideAsync } from 'expo-splash-screen';
import type { SplashScreen } from './types';

export type { SplashScreen } from './types';

// Without this it goes as soon as the first frame is there, which is still empty. Should it fail, it only goes earlier.
preventAutoHideAsync().catch(() => false);

export const splashScreen: SplashScreen = { hide: hideAsync };
