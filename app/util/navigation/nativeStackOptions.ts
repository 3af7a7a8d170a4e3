import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';

export const clearNativeStackNavigatorOptions = {
  headerShown: false,
  contentStyle: { backgroundColor: 'transparent' },
  animation: 'none',
} as const satisfies NativeStackNavigationOptions;

export const transparentModalScreenOptions = {
  presentation: 'transparentModal',
} as const satisfies NativeStackNavigationOptions;

/** For a screen that draws its own sheet above the screen below, which stays visible. */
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

/** The screen draws its own header, and a swipe must not close it without an answer to the request. */
export const confirmationScreenOptions: NativeStackNavigationOptions = {
  title: '',
  headerShown: false,
  gestureEnabled: false,
};
