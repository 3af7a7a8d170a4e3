import { simulatedPhone } from '~/platform/simulated-phone';
import type { Clipboard } from './types';

export type { Clipboard } from './types';

export const clipboard: Clipboard = {
  read: async () => simulatedPhone.settings.clipboard,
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
