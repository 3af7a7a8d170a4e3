import { vi } from 'vitest';
import { fileStorage } from '~/platform/file-storage';
import { type StartedWallet, startWallet } from './startWallet';

/** Starts the wallet while the disk fails to read one of its files. */
export async function startWalletWithoutFile(name: string): Promise<StartedWallet> {
  const { read } = fileStorage;
  const reads = vi
    .spyOn(fileStorage, 'read')
    .mockImplementation((file) => (file === name ? Promise.reject(new Error('busy')) : read(file)));
  try {
    return await startWallet();
  } finally {
    reads.mockRestore();
  }
}
