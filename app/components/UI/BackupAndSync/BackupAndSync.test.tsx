import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { expect, it } from 'vitest';
import { toggleBasicFunctionality } from '~/actions/settings';
import { Engine } from '~/core/Engine';
import { selectCanonicalProfileId, selectIsSignedIn } from '~/selectors/identity';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { useProfileWatch } from './index';

function Watch() {
  useProfileWatch();
  return null;
}

it('signs in and syncs after the unlock, and makes no request once outside services are off', async () => {
  const control = controlWorld(worldUrl);
  const countRequests = async () => {
    const services = ['authentication', 'user-storage'];
    return (await Promise.all(services.map((service) => control.readRequests(service)))).flat().length;
  };
  const { store } = await renderFeature({ hosts: <Watch /> }, testWallets.new);
  await expect.poll(() => selectCanonicalProfileId(store.getState())).toBeTruthy();
  const { AccountTreeController, AddressBookController } = Engine.context;
  const readPaths = async () => (await control.readRequests('user-storage')).map(({ path }) => path).join();
  await expect
    .poll(readPaths)
    .toMatch(/multichain_accounts_groups.*addressBook|addressBook.*multichain_accounts_groups/);

  store.dispatch(toggleBasicFunctionality(false));
  await expect.poll(() => selectIsSignedIn(store.getState())).toBe(false);
  for (const service of ['authentication', 'user-storage']) await control.forgetRequests(service);
  AccountTreeController.setAccountWalletName(AccountTreeController.getAccountWalletObjects()[0]!.id, 'Unheard');
  AddressBookController.set(testWallets.funded.addresses[0], 'Ada', '0x1');
  await new Promise((resolve) => setTimeout(resolve, 1_500));
  expect(await countRequests()).toBe(0);
});
