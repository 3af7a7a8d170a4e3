import { MINUTE } from '~/constants/time';
import { appState } from '~/platform/app-state';
import { clipboard } from '~/platform/clipboard';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';

const SECRET_COPY_LIFETIME_MS = MINUTE;

const { SECRET_COPY_DEADLINE } = StorageKeyNames;

let cancelPendingClear: (() => void) | undefined;

export const ClipboardHelper = {
  getString: (): Promise<string> => clipboard.read(),

  /** Copies a text that is not secret, such as an address, a hash or the details of an error. */
  setString: (text: string): Promise<void> => clipboard.write(text),

  /** Copies a secret. One minute after the last copied secret the clipboard is emptied, whatever it then holds. */
  async setStringExpire(text: string): Promise<void> {
    await clipboard.writeSecret(text);
    cancelPendingClear?.();
    const deadline = Date.now() + SECRET_COPY_LIFETIME_MS;
    cancelPendingClear = clearAt(deadline);
    // The app may end before the minute is over, but the clipboard keeps the secret: store the deadline for the next
    // start.
    await KeyValueStorage.setItem(SECRET_COPY_DEADLINE, String(deadline)).catch(() => undefined);
  },

  /** Called at the start of the app: empties the clipboard if the last run ended before it could. */
  resumeExpiry(): void {
    const deadline = Number(KeyValueStorage.getItemSync(SECRET_COPY_DEADLINE));
    // If the clock was set back, the stored deadline can be too far in the future.
    if (deadline) cancelPendingClear = clearAt(Math.min(deadline, Date.now() + SECRET_COPY_LIFETIME_MS));
  },
};

// The user is probably in another app to paste. In the background timers may pause and the system may refuse access to
// the clipboard, so the deadline is removed only after clearing in the foreground.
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
