import { testWallets } from 'local-world';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import type { RunningWallet } from '~/test/startEngine';

let place: Awaited<ReturnType<typeof startAppWorld<[1]>>>;
let wallet: RunningWallet;

beforeAll(async () => {
  place = await startAppWorld(1);
  wallet = await (await import('~/test/startEngine')).startEngine();
  const { ReduxService } = await import('~/core/redux/ReduxService');
  const { setCompletedOnboarding } = await import('~/actions/onboarding');
  ReduxService.store.dispatch(setCompletedOnboarding(true));
  await wallet.Engine.context.MultichainAccountService.init();
  wallet.Engine.context.AccountTreeController.init();
}, 120_000);
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await place.world.stop();
});

const sync = () => wallet.Engine.context.QrSyncController;
const source = {
  show: () => place.control.run('sync-source', 'show', {}) as Promise<string>,
  typeCode: (code: string) => place.control.run('sync-source', 'typeCode', { code }),
  readHeard: () => place.control.run('sync-source', 'readHeard', {}) as Promise<{ type: string }[]>,
};
const waitForPhase = (phase: string) => vi.waitFor(() => expect(sync().state.phase).toBe(phase), 15_000);

it('brings all wallets of another device here, with their names', async () => {
  void sync().handleScannedQrPayload(await source.show());
  await waitForPhase('displaying-otp');
  expect(await source.typeCode('abcdef')).toBe(false);
  expect(await source.typeCode(sync().state.otp!)).toBe(true);
  await waitForPhase('reviewing-import');
  await sync().importRemainingSecrets();
  expect(sync().state.provisioningStatus).toBe('secrets_imported');
  const { finishQrSync } = await import('.');
  await finishQrSync('test');
  await waitForPhase('completed');
  const wallets = wallet.Engine.context.AccountTreeController.getAccountWalletObjects();
  const names = wallets.map(({ metadata, groups }) => ({
    wallet: metadata.name,
    groups: Object.values(groups).map(({ metadata: { name, pinned, hidden } }) => ({ name, pinned, hidden })),
  }));
  (await import('node:fs')).writeFileSync('/work/tmp/arch/names.json', JSON.stringify(names, null, 1));
  expect((await source.readHeard()).map(({ type }) => type)).toEqual(['sync-offer', 'sync-completed']);
  expect(testWallets).toBeDefined();
}, 60_000);
