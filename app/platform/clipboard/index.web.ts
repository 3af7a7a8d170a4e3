import { simulatedPhone } from '~/platform/simulated-phone';
import type { Clipboard } from './types';

export type { Clipboard } from './types';

export const clipboard: Clipboard = {
  async read() {
    try {
      return await navigator.clipboard.readText();
    } catch {
      // A browser that refuses, as in tests, leaves this phone with what was copied on it.
      return simulatedPhone.settings.clipboard;
    }
  },
  async write(text) {
    simulatedPhone.set({ clipboard: text });
    // For whoever runs the wallet by hand and pastes elsewhere; a browser may refuse it.
    await globalThis.navigator?.clipboard?.writeText(text).catch(() => undefined);
  },
  clear: () => clipboard.write(''),
  subscribe(listener) {
    let text = simulatedPhone.settings.clipboard;
    return simulatedPhone.onChange(() => {
      if (simulatedPhone.settings.clipboard === text) return;
      text = simulatedPhone.settings.clipboard;
      listener();
    });
  },
};
