import { Platform } from 'react-native';

/** On a phone the native driver keeps animations running while JavaScript is busy, as it is during the start. */
export const NATIVE_DRIVER = { useNativeDriver: Platform.OS !== 'web', isInteraction: false };
