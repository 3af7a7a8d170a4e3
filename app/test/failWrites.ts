import { fileStorage } from '~/platform/file-storage';
import { secureStorage } from '~/platform/secure-storage';
import { type PhoneSnapshot, restoreSnapshot, takeSnapshot } from './phoneSnapshot';
import { startWallet } from './startWallet';

export type FailedRun = {
  /** The failed write, and whether all later ones failed too. */
  failed: string;
  /** Whether the flow has reported success. */
  isDone: boolean;
  /** The data that it has left on the phone. */
  phone: PhoneSnapshot;
};

/**
 * Runs a flow repeatedly on the same phone, and lets a different write fail each time: once only that write, and once
 * also all later file writes, as on a full disk.
 */
export async function failEachWrite(phone: PhoneSnapshot, flow: () => Promise<unknown>): Promise<FailedRun[]> {
  const runs: FailedRun[] = [];
  for (const isDiskFull of [false, true]) {
    for (let place = 1; ; place++) {
      const run = await runOnce(phone, flow, place, isDiskFull);
      if (!run) break;
      runs.push(run);
    }
  }
  return runs;
}

async function runOnce(
  phone: PhoneSnapshot,
  flow: () => Promise<unknown>,
  place: number,
  isDiskFull: boolean,
): Promise<FailedRun | undefined> {
  await restoreSnapshot(phone);
  const app = await startWallet();
  let count = 0;
  let failed = '';
  const spoil = <Storage extends object>(storage: Storage, method: keyof Storage, isFailing: () => boolean) => {
    const original = storage[method] as (...args: unknown[]) => Promise<unknown>;
    const spoiled = async (...args: unknown[]) => {
      if (!isFailing()) return original.apply(storage, args);
      failed ||= `${String(method)} ${args[0]}${isDiskFull ? ' and all that follow' : ''}`;
      throw new Error(isDiskFull ? 'ENOSPC: no space left on device' : 'The storage refuses');
    };
    Object.assign(storage, { [method]: spoiled });
    return () => Object.assign(storage, { [method]: original });
  };
  const isThisOne = () => ++count === place;
  // Deleting files still works on a full disk.
  const endings = isDiskFull
    ? [spoil(fileStorage, 'write', () => ++count >= place)]
    : [
        spoil(fileStorage, 'write', isThisOne),
        spoil(fileStorage, 'remove', isThisOne),
        spoil(secureStorage, 'write', isThisOne),
        spoil(secureStorage, 'remove', isThisOne),
      ];
  const isDone = await flow().then(
    () => true,
    () => false,
  );
  // End the app before the disk works again.
  await app.stop().catch(() => undefined);
  for (const mend of endings) mend();
  return failed ? { failed, isDone, phone: await takeSnapshot() } : undefined;
}
