import { MultichainAccountWallet } from '@nembra/multichain-account-service';
import { TEST_MNEMONIC } from '@nembra/test-kit';
import { afterEach, expect, it, vi } from 'vitest';
import { onNavigationReady } from '~/actions/navigation';
import { finishAccountSearches } from '~/core/AccountDiscovery';
import { Authentication, AuthenticationType } from '~/core/Authentication';
import { Engine } from '~/core/Engine';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { type StartedStore, startStore } from '~/store/sagas/startStore';
import { clearPhone } from '~/test/clearPhone';
import { gatherTestTables } from '~/test/gatherTestTables';
import { setUpWallet } from './setUpWallet';

vi.mock('~/core/Encryptor', async (importActual) => {
  const { encryptorFactory } = await importActual<typeof import('~/core/Encryptor')>();
  return { encryptorFactory: () => encryptorFactory(2) };
});

const password = 'correct horse';

let app: StartedStore;
afterEach(async () => {
  await Engine.destroyEngine();
  await app.stop();
  vi.restoreAllMocks();
});

it("searches for an imported phrase's accounts at each login until a search has completed", async () => {
  vi.stubGlobal('requestAnimationFrame', (callback: () => void) => setTimeout(callback));
  const search = vi.spyOn(MultichainAccountWallet.prototype, 'discoverAccounts');
  search.mockRejectedValueOnce(new Error('No line')).mockResolvedValue([]);
  await clearPhone();
  gatherTestTables();
  app = startStore();
  app.store.dispatch(onNavigationReady());
  await vi.waitUntil(() => app.store.getState().user.appServicesReady);

  const authData = { currentAuthType: AuthenticationType.PASSWORD };
  const makeWallet = () => Authentication.newWalletAndRestore(password, authData, TEST_MNEMONIC, true);
  expect(await setUpWallet({ navigation: {} as NavigationReference, type: 'import' }, makeWallet)).toBe(true);
  // The search must not start before the last screen, where the user may still forbid it.
  expect(search).not.toHaveBeenCalled();

  for (const searches of [1, 2]) {
    await Authentication.lockApp({ reset: false });
    await Authentication.unlockWallet({ password });
    await vi.waitFor(() => expect(search).toHaveBeenCalledTimes(searches), 10_000);
  }
  await search.mock.results[1]?.value;
  await finishAccountSearches();
  expect(search).toHaveBeenCalledTimes(2);
});
