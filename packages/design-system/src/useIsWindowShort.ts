import { useWindowDimensions } from 'react-native';

/** Below this height, a page of normal sizes would push its main content or its button off the screen. */
const SHORT_WINDOW = 760;

export const useIsWindowShort = (): boolean => useWindowDimensions().height < SHORT_WINDOW;
