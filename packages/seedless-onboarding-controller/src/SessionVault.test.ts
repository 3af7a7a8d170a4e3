import { expect, it } from 'vitest';
import { SessionVault } from './SessionVault';

it('stays erased even if the old session is still being read', async () => {
  let finishReading = (_text: string) => {};
  const stored = new Promise<string>((resolve) => {
    finishReading = resolve;
  });
  const vault = new SessionVault({ read: () => stored, write: async () => {}, remove: async () => {} });
  const reading = vault.load();
  await vault.erase();
  finishReading(JSON.stringify({ refreshToken: 'old' }));
  expect(await reading).toBeUndefined();
  expect(vault.current).toBeUndefined();
});
