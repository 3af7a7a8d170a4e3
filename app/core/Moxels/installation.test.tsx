import { MOXEL_APPROVAL_INSTALL, MOXEL_APPROVAL_UPDATE } from '@nembra/moxel-utils';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { Authentication } from '~/core/Authentication';
import { Engine } from '~/core/Engine';
import { fileStorage } from '~/platform/file-storage';
import { simulatedPhone } from '~/platform/simulated-phone';
import { renderScreen } from '~/test/renderScreen';
import { installWallet, startWallet } from '~/test/startWallet';
import { worldUrl } from '~/test/worldUrl';

const SAMPLER = 'npm:@nembra/example-moxel';
const HARBOR = 'https://harbor.example';
const listFrames = () => [...document.querySelectorAll('iframe')];

// Other tests share this page, and may have left a frame of their own.
let othersFrames: HTMLIFrameElement[];
beforeEach(() => {
  othersFrames = listFrames();
});
const countFrames = () => listFrames().filter((frame) => !othersFrames.includes(frame)).length;

/** Opens the stored wallet and draws the app, for a user who agrees to every Moxel. */
async function openWallet() {
  const wallet = await startWallet();
  await renderScreen(() => null, { store: wallet.store });
  const { ApprovalController, MoxelController } = Engine.context;
  Engine.controllerMessenger.subscribe('ApprovalController:stateChange', ({ pendingApprovals }) => {
    for (const { id, type, requestState } of Object.values(pendingApprovals)) {
      const isConsent = type === MOXEL_APPROVAL_INSTALL || type === MOXEL_APPROVAL_UPDATE;
      if (isConsent && requestState?.permissions) void ApprovalController.acceptRequest(id, {}).catch(() => undefined);
    }
  });
  await Authentication.unlockWallet({ password: testWallets.funded.password });
  return {
    ...wallet,
    install: (version: string) => MoxelController.installMoxels(HARBOR, { [SAMPLER]: { version } }),
    ask: (method: string) =>
      MoxelController.handleRequest({
        moxelId: SAMPLER,
        origin: HARBOR,
        handler: 'onRpcRequest',
        request: { method, params: {} },
      }),
  };
}

async function setScenarios(scenarios: Record<string, string | undefined>) {
  const control = controlWorld(worldUrl);
  for (const [name, scenario] of Object.entries(scenarios)) if (scenario) await control.setScenario(name, scenario);
  onTestFinished(async () => {
    for (const name of Object.keys(scenarios)) await control.setScenario(name, 'normal');
  });
}

it('installs, survives a restart with its state, and keeps the working version when an update fails', async () => {
  await installWallet(testWallets.funded);
  const first = await openWallet();
  await first.install('^1.0.0');
  expect(await first.ask('hello')).toBe(`Hello, ${HARBOR}. This is version 1.0.0.`);
  // The Moxel records its own installation.
  await vi.waitFor(async () => expect(await first.ask('getState')).toEqual({ seen: ['installed 1.0.0'] }));
  await Engine.context.MoxelController.updateMoxelState(SAMPLER, { name: 'Ada of the harbour' }, true);
  await expect(first.install('^2.0.0')).rejects.toThrow('The moxel is not on the allowlist.');
  expect(await first.ask('hello')).toContain('version 1.0.0');
  Engine.context.MoxelController.setClientActive(false);
  await vi.waitFor(() => expect(Engine.context.MoxelController.state.moxelStates[SAMPLER]).toBeDefined());
  await first.stop();
  expect(countFrames()).toBe(0);
  const files = await Promise.all((await fileStorage.list()).map((name) => fileStorage.read(name)));
  expect(files.join('')).not.toContain('Ada of the harbour');

  const second = await openWallet();
  expect(await second.ask('getState')).toMatchObject({ name: 'Ada of the harbour' });
  const told = vi.spyOn(Engine.context.MoxelController, 'setClientActive');
  simulatedPhone.set({ appPhase: 'background' });
  await Engine.context.KeyringController.setLocked();
  simulatedPhone.set({ appPhase: 'active' });
  expect(told.mock.calls).toEqual([[false]]);
  await Authentication.unlockWallet({ password: testWallets.funded.password });
  expect(told.mock.calls).toEqual([[false], [true]]);
  await Engine.context.MoxelController.removeMoxel(SAMPLER);
  await vi.waitFor(() => expect(countFrames()).toBe(0));
  await second.stop();
});

it.each([
  { scenarios: { 'moxel-packages': 'changed' }, error: 'The checksum of the Moxel does not match its files.' },
  { scenarios: { 'moxel-packages': 'oversized' }, error: 'The Moxel is larger than 64 MB.' },
  { scenarios: { 'moxel-registry': 'blocked' }, error: 'This version gives away what it knows.' },
  { scenarios: { 'moxel-registry': 'forged' }, error: 'The registry is temporarily unavailable.' },
])('installs and connects nothing with $scenarios', async ({ scenarios, error }) => {
  await setScenarios(scenarios);
  await installWallet(testWallets.funded);
  const { install, stop } = await openWallet();
  await expect(install('1.0.0')).rejects.toThrow(error);
  const { MoxelController, PermissionController } = Engine.context;
  expect(MoxelController.getMoxel(SAMPLER)).toBeUndefined();
  expect([SAMPLER, HARBOR].map((origin) => PermissionController.getPermissions(origin))).toEqual([
    undefined,
    undefined,
  ]);
  expect(countFrames()).toBe(0);
  await stop();
});
