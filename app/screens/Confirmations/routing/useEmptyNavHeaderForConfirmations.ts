/*
 * Hands out the shared confirmation screen options, the same object on each call.
 */
import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';
import { confirmationScreenOptions } from '~/util/navigation/nativeStackOptions';

export function useEmptyNavHeaderForConfirmations(): NativeStackNavigationOptions {
  return confirmationScreenOptions;
}
