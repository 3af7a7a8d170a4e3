import { MINUTE } from '~/constants/time';
import { appState } from '~/platform/app-state';
import { clipboard } from '~/platform/clipboard';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';

export const SECRET_COPY_LIFETIME_MS = MINUTE;

const { SECRET_COPY_DEADLINE } = StorageKeyNames;

let cancelPendingClear: (() => void) | undefined;

export const ClipboardHelper = {
  getString: (): Promise<string> => clipboard.read(),

  /** For what anybody may know: addresses, hashes, details of an error. */
  setString: (text: string): Promise<void> => clipboard.write(text),

  /** For a secret: a minute after the last such copy the clipboard is emptied, whatever it holds by then. */
  async setStringExpire(text: string): Promise<void> {
    await clipboard.write(text);
    cancelPendingClear?.();
    const deadline = Date.now() + SECRET_COPY_LIFETIME_MS;
    cancelPendingClear = clearAt(deadline);
    // The clipboard outlives the app, which may be ended before.
    await KeyValueStorage.setItem(SECRET_COPY_DEADLINE, String(deadline)).catch(() => undefined);
  },

  /** For the start of the app: empties the clipboard of a secret that the last run was ended with. */
  resumeExpiry(): void {
    const deadline = Number(KeyValueStorage.getItemSync(SECRET_COPY_DEADLINE));
    // The clock may have been set back since.
    if (deadline) cancelPendingClear = clearAt(Math.min(deadline, Date.now() + SECRET_COPY_LIFETIME_MS));
  },
};

// The user is in another app by then, to paste. There our timer may sleep and the system may ignore us, so only a
// clearing in front counts as done.
function clearAt(deadline: number): () => void {
  const clear = () => {
    if (appState.current() === 'active') {
      cancel();
      KeyValueStorage.removeItem(SECRET_COPY_DEADLINE).catch(() => undefined);
    }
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
