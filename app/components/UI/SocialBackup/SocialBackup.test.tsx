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

// The key that the key network has after another phone has changed the password.
const OTHER_KEY = '0279be667ef9dcbbac55a06295ce870b07029bfcdb2dce28d959f2815b16f81798';

const Home = () => <Main>{null}</Main>;

it.each([
  {
    moment: 'when the app returns',
    notice: async () => {
      const { now } = Date;
      vi.spyOn(Date, 'now').mockImplementation(() => now() + 6 * 60_000);
      simulatedPhone.set({ appPhase: 'background' });
      simulatedPhone.set({ appPhase: 'active' });
    },
  },
  {
    moment: 'when the answer comes after the unlock',
    notice: () => Engine.context.SeedlessOnboardingController.checkIsPasswordOutdated({ skipCache: true }),
  },
])(
  'says once that the wallet was restored from its backup, and notices a changed password $moment',
  async ({ moment, notice }) => {
    const watchers = { socialBackup: () => useSocialBackupWatch };
    const homeSheets = { restoredFromBackup: () => restoredFromBackupSheet };
    const tables = { main: () => ({ watchers, homeSheets }) };
    const { store } = await renderFeature({ home: Home, sheets: DIALOG_SCREENS, tables });
    await logInSocially(worldUrl, `somebody with sheets, ${moment}`);
    await Authentication.newWalletAndKeychain('correct horse', {
      currentAuthType: AuthenticationType.PASSWORD,
      oauth2Login: true,
    });

    store.dispatch(setIsConnectionRemoved(true));
    await page.getByRole('button', { name: 'Got it' }).click();
    expect(store.getState().user.isConnectionRemoved).toBe(false);
    await expect.element(page.getByText('Your wallet is up to date')).not.toBeInTheDocument();

    const { SeedlessOnboardingController, KeyringController } = Engine.context;
    vi.spyOn(SeedlessOnboardingController.toprfClient, 'fetchAuthPubKey').mockResolvedValue({
      authPubKey: OTHER_KEY,
      keyIndex: 2,
    });
    await notice();
    await page.getByRole('button', { name: 'Lock and log in' }).click();
    await expect.poll(() => KeyringController.isUnlocked()).toBe(false);
  },
);
