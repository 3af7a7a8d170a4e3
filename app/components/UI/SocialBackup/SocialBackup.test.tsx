import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { setIsConnectionRemoved } from '~/actions/user';
import { AuthenticationType } from '~/constants/authentication';
import { Authentication } from '~/core/Authentication';
import { Engine } from '~/core/Engine';
import { simulatedPhone } from '~/platform/simulated-phone';
import { DIALOG_SCREENS } from '~/screens/Dialogs/routes';
import { Main } from '~/screens/Main';
import { renderFeature } from '~/test/renderFeature';
import { logInSocially } from '~/test/socialLogin';
import { worldUrl } from '~/test/worldUrl';
import { restoredFromBackupSheet, useSocialBackupWatch } from './index';

const Home = () => <Main>{null}</Main>;

it('says once that the wallet was restored from its backup, and notices a changed password when the app returns', async () => {
  const watchers = { socialBackup: () => useSocialBackupWatch };
  const homeSheets = { restoredFromBackup: () => restoredFromBackupSheet };
  const tables = { main: () => ({ watchers, homeSheets }) };
  const { store } = await renderFeature({ home: Home, sheets: DIALOG_SCREENS, tables });
  await logInSocially(worldUrl, 'somebody with sheets');
  await Authentication.newWalletAndKeychain('correct horse', {
    currentAuthType: AuthenticationType.PASSWORD,
    oauth2Login: true,
  });

  store.dispatch(setIsConnectionRemoved(true));
  await page.getByRole('button', { name: 'Got it' }).click();
  expect(store.getState().user.isConnectionRemoved).toBe(false);
  await expect.element(page.getByText('Your wallet is up to date')).not.toBeInTheDocument();

  const { SeedlessOnboardingController, KeyringController } = Engine.context;
  simulatedPhone.set({ appPhase: 'background' });
  vi.spyOn(SeedlessOnboardingController, 'checkIsPasswordOutdated').mockResolvedValue(true);
  simulatedPhone.set({ appPhase: 'active' });
  await page.getByRole('button', { name: 'Lock and log in' }).click();
  await expect.poll(() => KeyringController.isUnlocked()).toBe(false);
});
