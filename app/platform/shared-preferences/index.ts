import { requireNativeModule } from 'expo';
import type { SharedPreferences } from './types';

export type { SharedPreferences } from './types';

type NativePreferences = {
  write(key: string, value: string): void;
  readAll(): Record<string, string>;
  remove(key: string): void;
};

// Ours, in `modules/shared-preferences`. Asked for at its first use: only a phone with an older install needs it.
const native = () => requireNativeModule<NativePreferences>('SharedPreferences');

export const sharedPreferences: SharedPreferences = {
  write: async (key, value) => native().write(key, value),
  readAll: async () => native().readAll(),
  remove: async (key) => native().remove(key),
};
