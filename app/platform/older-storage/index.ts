/*
 * Passes calls on to AsyncStorage, and turns its null for a missing key into undefined.
 */
import AsyncStorage from '@react-native-async-storage/async-storage';
import type { OlderStorage } from './types';

export type { OlderStorage } from './types';

export const olderStorage: OlderStorage = {
  keys: () => AsyncStorage.getAllKeys(),
  read: async (key) => (await AsyncStorage.getItem(key)) ?? undefined,
  remove: (key) => AsyncStorage.removeItem(key),
};
