import { simulatedPhone } from '~/platform/simulated-phone';
import type { Clipboard } from './types';

export type { Clipboard } from './types';

export const clipboard: Clipboard = {
  async read() {
    try {
      return await navigator.clipboard.readText();
    } catch {
      // If the browser denies access, as in tests, use the text that was copied in this app.
      return simulatedPhone.settings.clipboard;
    }
  },
  write: (text) => copy(text, { isSecret: false }),
  writeSecret: (text) => copy(text, { isSecret: true }),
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

async function copy(text: string, { isSecret }: { isSecret: boolean }): Promise<void> {
  simulatedPhone.set({ clipboard: text, isClipboardSecret: isSecret });
  // Also copy to the real clipboard, so that a developer can paste elsewhere. The browser may deny it.
  await globalThis.navigator?.clipboard?.writeText(text).catch(() => undefined);
}
