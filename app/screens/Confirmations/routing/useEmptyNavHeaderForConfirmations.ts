import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';

/** The screen draws its own bar, and a swipe must not leave a request unanswered. */
export const EMPTY_NAV_HEADER: NativeStackNavigationOptions = { title: '', headerShown: false, gestureEnabled: false };

export function useEmptyNavHeaderForConfirmations(): NativeStackNavigationOptions {
  return EMPTY_NAV_HEADER;
}
