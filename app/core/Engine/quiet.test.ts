import { type controlWorld, type LocalWorld, testWallets } from 'local-world';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { toggleBasicFunctionality } from '~/actions/settings';
import { logIn } from '~/actions/user';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine } from '~/test/startEngine';

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let wallet: RunningWallet;

beforeAll(async () => {
  ({ world, control } = await startAppWorld(1));
  // These modules read their build settings when they are loaded.
  const { createStore } = await import('~/store/createStore');
  const { ReduxService } = await import('~/core/redux/ReduxService');
  ReduxService.store = createStore();
  ReduxService.store.dispatch(toggleBasicFunctionality(false));
  wallet = await startEngine();
  const { accountTreeInitService } = await import('~/core/AccountTreeInitService');
  await accountTreeInitService.initializeAccountTree();
  ReduxService.store.dispatch(logIn());
  wallet.Engine.controllerMessenger.call('ClientController:setUiOpen', true);
});
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world.stop();
});

it('starts, unlocks and reads its balance through the nodes alone while basic functionality is off', async () => {
  const { AccountsController, AssetsController } = wallet.Engine.context;
  const { id } = AccountsController.getAccountByAddress(testWallets.funded.addresses[0])!;
  const readCoins = () => Number(AssetsController.state.assetsBalance[id]?.['eip155:1/slip44:60']?.amount);
  await vi.waitFor(() => expect(readCoins()).toBeGreaterThan(0), 30_000);
  expect(await control.readAskedServices()).toEqual(['chains']);
});
