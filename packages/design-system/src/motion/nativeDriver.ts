import { Platform } from 'react-native';

/** On a phone the motion goes on while JavaScript is busy, as it is all through the start. */
export const NATIVE_DRIVER = { useNativeDriver: Platform.OS !== 'web', isInteraction: false };
