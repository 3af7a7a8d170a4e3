import { MINUTE } from '~/constants/time';
import { appState } from '~/platform/app-state';
import { clipboard } from '~/platform/clipboard';

export const SECRET_COPY_LIFETIME_MS = MINUTE;

let cancelPendingClear: (() => void) | undefined;

export const ClipboardHelper = {
  getString: (): Promise<string> => clipboard.read(),

  /** For what anybody may know: addresses, hashes, details of an error. */
  setString: (text: string): Promise<void> => clipboard.write(text),

  /** For a secret: a minute after the last such copy the clipboard is emptied, whatever it holds by then. */
  async setStringExpire(text: string): Promise<void> {
    await clipboard.write(text);
    cancelPendingClear?.();
    cancelPendingClear = clearAt(Date.now() + SECRET_COPY_LIFETIME_MS);
  },
};

// The user is in another app by then, to paste. There our timer may sleep and the system may ignore us, so only a
// clearing in front counts as done.
function clearAt(deadline: number): () => void {
  const clear = () => {
    if (appState.current() === 'active') cancel();
    clipboard.clear().catch(() => undefined);
  };
  const timer = setTimeout(clear, deadline - Date.now());
  const unsubscribe = appState.subscribe((phase) => {
    if (phase === 'active' && Date.now() >= deadline) clear();
  });
  const cancel = () => {
    clearTimeout(timer);
    unsubscribe();
  };
  return cancel;
}
