import { addClipboardListener, getStringAsync, setStringAsync } from 'expo-clipboard';
import type { Clipboard } from './types';

export type { Clipboard } from './types';

export const clipboard: Clipboard = {
  read: () => getStringAsync(),
  write: async (text) => void (await setStringAsync(text)),
  clear: async () => void (await setStringAsync('')),
  subscribe(listener) {
    const subscription = addClipboardListener(() => listener());
    return () => subscription.remove();
  },
};
