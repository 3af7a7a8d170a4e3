import { testWallets } from 'local-world/wallets';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { SrpInputGridSelectorsIDs } from '~/components/UI/RecoveryPhrase/testIds';
import { backupVault, clearAllVaultBackups } from '~/core/BackupVault';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { fileStorage } from '~/platform/file-storage';
import { expectRoute } from '~/test/currentRoute';
import { button } from '~/test/gestures';
import { renderApp } from '~/test/renderApp';
import { installWallet } from '~/test/startWallet';

const VAULT_FILE = 'persist-KeyringController';
const DAMAGED = '{"vau';
const offer = button(strings('startup.erase_and_import'));
const erase = button(strings('login.erase_my'));
let vault: string;

beforeEach(async () => {
  await installWallet(testWallets.funded);
  vault = JSON.parse((await fileStorage.read(VAULT_FILE))!).vault;
  await clearAllVaultBackups();
  await fileStorage.write(VAULT_FILE, DAMAGED);
});
afterEach(() => {
  vi.restoreAllMocks();
});

it('erases a damaged vault without a backup only after the warning, and continues to the import', async () => {
  const app = await renderApp();
  await offer.click();
  await expect.element(page.getByText(strings('login.reset_wallet_warning'))).toBeVisible();
  await button(strings('login.cancel')).click();
  await offer.click();
  expect(await fileStorage.read(VAULT_FILE)).toBe(DAMAGED);

  await erase.click();
  await expect.element(page.getByTestId(SrpInputGridSelectorsIDs.FIRST_INPUT)).toBeVisible();
  expect(await fileStorage.list('damaged-')).toEqual([]);
  await app.stop();

  const { store } = await renderApp();
  await expectRoute(RouteNames.ONBOARDING.ONBOARDING);
  expect(store.getState().user.existingUser).toBe(false);
  // Wait for the Engine, which starts after the first screen and would otherwise interfere with the next test.
  await vi.waitFor(() => expect(store.getState().user.appServicesReady).toBe(true));
});

it('names the social login instead of the phrase if the wallet has one, and leads to it', async () => {
  await fileStorage.write('persist-SeedlessOnboardingController', JSON.stringify({ vault: 'encrypted' }));
  await renderApp();
  await expect.element(page.getByText('restore it with your social login')).toBeVisible();
  await offer.click();
  await expect.element(page.getByText("either your social login and this wallet's password")).toBeVisible();
  await erase.click();
  await expect.element(page.getByText('Your wallet was erased from this phone.')).toBeVisible();
  await expectRoute(RouteNames.ONBOARDING.ONBOARDING);
});

it.each([VAULT_FILE, 'VAULT_BACKUP'])(
  'does not offer to erase while %s cannot be read from the disk',
  async (silent) => {
    await backupVault({ vault });
    const { read } = fileStorage;
    const reads = vi
      .spyOn(fileStorage, 'read')
      .mockImplementation((name) => (name.startsWith(silent) ? Promise.reject(new Error('busy')) : read(name)));
    await renderApp();
    await expect.element(page.getByText(strings('startup.failed_title'))).toBeVisible();
    await expect.element(offer).not.toBeInTheDocument();

    reads.mockRestore();
    await button(strings('startup.retry')).click();
    await expectRoute(RouteNames.ONBOARDING.LOGIN);
  },
);

it('erases nothing if the keys can be read again when the user answers', async () => {
  await renderApp();
  await offer.click();
  await backupVault({ vault });
  await erase.click();
  await expectRoute(RouteNames.ONBOARDING.LOGIN);
  expect(EngineHolder.state.KeyringController.vault).toBe(vault);
});
