import { requireOptionalNativeModule } from 'expo';
import { addClipboardListener, getStringAsync, setStringAsync } from 'expo-clipboard';
import type { Clipboard } from './types';

export type { Clipboard } from './types';

// The native module in `modules/secret-clipboard`. Expo's cannot mark a text as a secret.
const native = requireOptionalNativeModule<{ write(text: string): Promise<void> }>('SecretClipboard');

export const clipboard: Clipboard = {
  read: () => getStringAsync(),
  write: async (text) => void (await setStringAsync(text)),
  // Binaries without the module still copy.
  writeSecret: (text) => (native ?? clipboard).write(text),
  clear: async () => void (await setStringAsync('')),
  subscribe(listener) {
    const subscription = addClipboardListener(() => listener());
    return () => subscription.remove();
  },
};
