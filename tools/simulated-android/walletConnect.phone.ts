import { expect, inject, it } from 'vitest';
import { readAndroidBundle } from './AndroidBundle';
import { START_POINTS } from './startPoints';

const bundle = readAndroidBundle(inject('androidFolder'));

it('the client of WalletConnect starts with what the phone has', async () => {
  const phone = await START_POINTS.home(bundle);
  const { startWalletConnect } = phone.load('app/core/WalletConnect/channel.ts') as {
    startWalletConnect(): Promise<{ getSessions(): unknown[]; web3Wallet: { metadata: object } }>;
  };
  let outcome: unknown;
  startWalletConnect().then(
    (manager) => {
      outcome = manager.getSessions();
    },
    (error: unknown) => {
      outcome = String((error as Error)?.stack ?? error);
    },
  );
  for (let seconds = 0; seconds < 20 && outcome === undefined; seconds += 1) await phone.pass(1000);
  expect(outcome).toEqual([]);
});
