/*
 * Runs the name look-up against an installed example Moxel in worker sandboxes. It asks for a
 * known and an unknown name, tries names that must not be taken, then disables the Moxel and
 * expects the known name to be refused too.
 */
import { expect, it, vi } from 'vitest';
import { startDapps } from '~/test/startDapps';

const SAMPLER = 'npm:@nembra/example-moxel';
const HOLDER = '0x70997970C51812dc3A010C7d01b50e0d17dc79C8';

it('resolves a name through the Moxel that supports it, and asks that Moxel for no other name', async () => {
  const { Engine, stop } = await startDapps();
  const { createWorkerSandboxes } = await import('@nembra/test-kit');
  const { sandboxHost } = await import('~/core/Moxels');
  const { EngineService } = await import('~/core/EngineService');
  const { moxelNameLookUp } = await import('./moxelNameLookUp');
  Object.assign(sandboxHost, createWorkerSandboxes(), { isDrawn: () => true });
  await Engine.context.MoxelController.installMoxels('https://harbor.example', { [SAMPLER]: { version: '^1.0.0' } });
  // The look-up reads the Redux store, so the controller's new state has to get there first.
  EngineService.flushState();

  const ask = (name: string, chainId: string | undefined = '0x1') => ({ name, chainId }) as never;
  const request = vi.spyOn(Engine.context.MoxelController, 'handleRequest');
  expect(await moxelNameLookUp.resolve(ask('harbor.moxel'))).toEqual({ address: HOLDER, foundBy: 'Sampler' });
  expect(await moxelNameLookUp.resolve(ask('nobody.moxel'))).toBeUndefined();
  // One request for each resolve above: the unknown name reaches the Moxel too.
  expect(request.mock.calls.filter(([{ moxelId }]) => moxelId === SAMPLER)).toHaveLength(2);
  for (const name of ['harbor', 'harbor.eth', 'moxel', 'harbor.moxel.example']) {
    expect(moxelNameLookUp.takes(ask(name))).toBe(false);
  }
  await Engine.context.MoxelController.disableMoxel(SAMPLER);
  EngineService.flushState();
  expect(moxelNameLookUp.takes(ask('harbor.moxel'))).toBe(false);
  await stop();
});
