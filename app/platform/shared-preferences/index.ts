import { requireNativeModule } from 'expo';
import type { SharedPreferences } from './types';

export type { SharedPreferences } from './types';

type NativePreferences = {
  write(key: string, value: string): void;
  readAll(): Record<string, string>;
  remove(key: string): void;
};

// The native module in `modules/shared-preferences`. It is loaded on first use, since only phones with an older install
// need it.
const native = () => requireNativeModule<NativePreferences>('SharedPreferences');

export const sharedPreferences: SharedPreferences = {
  write: async (key, value) => native().write(key, value),
  readAll: async () => native().readAll(),
  remove: async (key) => native().remove(key),
};
