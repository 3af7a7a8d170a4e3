import { useWindowDimensions } from 'react-native';

/** Below this height, a page of the usual sizes would push what is decided on it, or the button that leads on, out of sight. */
const SHORT_WINDOW = 760;

export const useIsWindowShort = (): boolean => useWindowDimensions().height < SHORT_WINDOW;
