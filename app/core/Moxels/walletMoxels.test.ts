import { HandlerType } from '@nembra/moxel-utils';
import { BtcScope, type KeyringAccount, ORIGIN_NEMBRA, SolScope } from '@nembra/primitives';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';

let wallet: Awaited<ReturnType<typeof import('~/test/startEngine')['startEngine']>>;
const control = controlWorld(process.env.EXPO_PUBLIC_LOCAL_WORLD!);

beforeAll(async () => {
  const { startEngine } = await import('~/test/startEngine');
  wallet = await startEngine();
}, 120_000);

it('x', async () => {
  const { MoxelController, KeyringController } = wallet.Engine.context;
  console.info(process.env.EXPO_PUBLIC_LOCAL_WORLD, Object.keys(MoxelController.state.moxels), MoxelController.state.isReady);
});
