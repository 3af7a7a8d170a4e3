import { vi } from 'vitest';
import { fileStorage } from '~/platform/file-storage';
import { secureStorage } from '~/platform/secure-storage';
import { type PhoneSnapshot, takeSnapshot } from './phoneSnapshot';
import { startWallet } from './startWallet';

export type Snapshot = PhoneSnapshot & { after: string };

/** Runs a flow, and returns snapshots of the phone before it and after each of its writes. */
export async function recordWrites(flow: () => Promise<unknown>): Promise<Snapshot[]> {
  const snapshots = [{ ...(await takeSnapshot()), after: 'nothing' }];
  const follow = <Storage extends object>(storage: Storage, methods: (keyof Storage)[]) => {
    for (const method of methods) {
      const original = storage[method] as (...args: unknown[]) => Promise<unknown>;
      const recording = async (...args: unknown[]) => {
        await original.apply(storage, args);
        snapshots.push({ ...(await takeSnapshot()), after: `${String(method)} ${args[0]}` });
      };
      vi.spyOn(storage, method as never).mockImplementation(recording as never);
    }
  };
  follow(fileStorage, ['write', 'remove']);
  follow(secureStorage, ['write', 'remove']);
  const app = await startWallet();
  await flow();
  await app.stop();
  vi.mocked(fileStorage.write).mockRestore();
  vi.mocked(fileStorage.remove).mockRestore();
  vi.mocked(secureStorage.write).mockRestore();
  vi.mocked(secureStorage.remove).mockRestore();
  return snapshots;
}
