import { BackHandler } from 'react-native';
import type { Minimizer } from './types';

export type { Minimizer } from './types';

// The way of the home screen's back button: the activity moves behind, and the app lives on.
export const minimizer: Minimizer = { goBack: () => BackHandler.exitApp() };
