import { BackHandler } from 'react-native';
import type { Minimizer } from './types';

export type { Minimizer } from './types';

// Does the same as the back button on the home screen: the activity moves to the background, and the app keeps running.
export const minimizer: Minimizer = { goBack: () => BackHandler.exitApp() };
