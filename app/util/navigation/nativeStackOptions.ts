import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';

export const clearNativeStackNavigatorOptions = {
  headerShown: false,
  contentStyle: { backgroundColor: 'transparent' },
  animation: 'none',
} as const satisfies NativeStackNavigationOptions;

export const transparentModalScreenOptions = {
  presentation: 'transparentModal',
} as const satisfies NativeStackNavigationOptions;

/** For a screen that draws a sheet of its own over the one below, which stays in sight. */
export const addDeviceVerificationCodeScreenOptions = {
  ...transparentModalScreenOptions,
  ...clearNativeStackNavigatorOptions,
} as const satisfies NativeStackNavigationOptions;

export const slideFromRightNativeOptions = {
  animation: 'ios_from_right',
} as const satisfies NativeStackNavigationOptions;

export const fadeNativeOptions = {
  animation: 'fade',
  gestureEnabled: false,
} as const satisfies NativeStackNavigationOptions;

export const fullScreenModalSlideFromBottomNativeOptions = {
  animation: 'slide_from_bottom',
  headerShown: false,
} as const satisfies NativeStackNavigationOptions;

/** The screen draws its own bar, and a swipe must not leave a request unanswered. */
export const confirmationScreenOptions: NativeStackNavigationOptions = {
  title: '',
  headerShown: false,
  gestureEnabled: false,
};
