import { useContext } from 'react';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';

const NONE = { top: 0, right: 0, bottom: 0, left: 0 };

/** What the phone's own bars take from the edges; nothing where nobody has measured it. */
export const useInsets = () => useContext(SafeAreaInsetsContext) ?? NONE;
