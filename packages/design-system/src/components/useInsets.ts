import { useContext } from 'react';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';

const NONE = { top: 0, right: 0, bottom: 0, left: 0 };

/** The space that the phone's own bars take at the edges; zero when it was not measured. */
export const useInsets = () => useContext(SafeAreaInsetsContext) ?? NONE;
