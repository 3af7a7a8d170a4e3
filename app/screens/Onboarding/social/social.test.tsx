import { controlWorld } from 'local-world/control';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Authentication, AuthenticationType } from '~/core/Authentication';
import { Engine } from '~/core/Engine';
import { AuthConnection, oauthService } from '~/core/OAuthService';
import { RouteNames } from '~/navigation/routes';
import { phoneBrowser } from '~/platform/phone-browser';
import { LoginViewSelectors as Login } from '~/screens/Login/testIds';
import { clearPhone } from '~/test/clearPhone';
import { expectRoute, getRouteName } from '~/test/currentRoute';
import { button } from '~/test/gestures';
import { restoreSnapshot, takeSnapshot } from '~/test/phoneSnapshot';
import { renderApp, submitPassword } from '~/test/renderApp';
import { letSocialTokensExpire } from '~/test/socialLogin';
import { worldUrl } from '~/test/worldUrl';
import { analytics } from '~/util/analytics';
import { ChoosePasswordSelectorsIDs as Password, AccountStatusSelectorIDs as Status } from '../testIds';

const { ONBOARDING } = RouteNames;
const PASSWORD = 'correct horse battery';
const control = controlWorld(worldUrl);

afterEach(() => vi.restoreAllMocks());

async function press(...names: string[]): Promise<void> {
  for (const name of names) await button(name).click();
}

/** Simulates the provider's page, where the user logs in or cancels. */
function visitProviderAs(name: string | undefined): void {
  vi.spyOn(phoneBrowser, 'openUntilReturn').mockImplementation(async (url) => ({
    type: 'returned',
    url: await control.run('social-auth', 'answerProvider', { url, name }),
  }));
}

async function choosePassword(): Promise<void> {
  await page.getByTestId(Password.NEW_PASSWORD_INPUT_ID).fill(PASSWORD);
  await page.getByTestId(Password.CONFIRM_PASSWORD_INPUT_ID).fill(PASSWORD);
  await page.getByTestId(Password.I_UNDERSTAND_CHECKBOX_ID).click();
}

// After a while, a new user is asked there about notifications.
const expectWallet = () => expect.poll(getRouteName).toMatch(/^(WalletView|SheetPushPrePrompt.*)$/);
const readPhrase = () => Authentication.revealSRP(PASSWORD);

it('creates a wallet with a social login and a password, and restores it on another phone', async () => {
  visitProviderAs('ada@example.com');
  const first = await renderApp();
  await press('Create a wallet', 'Continue with Google');
  await choosePassword();
  await control.run('key-network', 'setNodesDown', { nodes: [3] });
  await press('Continue', 'Nobody invited me');
  await expect.element(page.getByText("backup isn't answering", { exact: false })).toBeVisible();
  await control.run('key-network', 'setNodesDown', { nodes: [] });
  await press('OK', 'Nobody invited me', 'No thanks', 'Done');
  await expectWallet();
  expect(first.store.getState().user.seedphraseBackedUp).toBe(true);
  const phrase = await readPhrase();
  await first.stop();

  await clearPhone();
  const identify = vi.spyOn(analytics, 'identify');
  await renderApp();
  await press('Create a wallet', 'Continue with Google');
  await expect.element(page.getByText('ada@example.com', { exact: false })).toBeVisible();
  await press('Log in');
  await page.getByTestId(Login.PASSWORD_INPUT).fill('not my password');
  await press('Unlock');
  await expect.element(page.getByTestId(Login.PASSWORD_ERROR)).toHaveTextContent('Incorrect password');
  await press('Forgot password?');
  await expect.element(page.getByText('Nobody can reset it', { exact: false })).toBeVisible();
  await press('Use another way', 'I already have one', 'Continue with Google');
  await page.getByTestId(Login.PASSWORD_INPUT).fill(PASSWORD);
  await press('Unlock', 'No thanks', 'Done');
  await expectWallet();
  expect(await readPhrase()).toBe(phrase);
  // The consent to marketing messages comes from the first phone.
  expect(identify).toHaveBeenCalledWith({
    has_marketing_consent: first.store.getState().security.dataCollectionForMarketing,
  });
});

it('offers Telegram to restore a wallet before the feature flags have come, and follows them when they do', async () => {
  await control.setScenario('flags', 'silent');
  await renderApp();
  await press('Create a wallet');
  await expect.element(button('Continue with Google')).toBeVisible();
  await expect.element(button('Continue with Telegram')).not.toBeInTheDocument();
  Engine.context.RemoteFeatureFlagController.setFlagOverride('telegramLoginEnabled', true);
  await expect.element(button('Continue with Telegram')).toBeVisible();
  Engine.context.RemoteFeatureFlagController.clearAllFlagOverrides();
  await press('Use a recovery phrase');
  await press('Back', 'I already have one');
  await expect.element(button('Continue with Telegram')).toBeVisible();
  Engine.context.RemoteFeatureFlagController.setFlagOverride('telegramLoginEnabled', false);
  await expect.element(button('Continue with Telegram')).not.toBeInTheDocument();
  await control.setScenario('flags', 'normal');
});

it('leaves nothing behind when the login is cancelled, and reports an account without a wallet', async () => {
  visitProviderAs(undefined);
  await renderApp();
  await press('I already have one', 'Continue with Apple');
  await press('OK');
  expect(Engine.context.SeedlessOnboardingController.state.userId).toBeUndefined();

  visitProviderAs('nobody@example.com');
  await press('I already have one', 'Continue with Apple');
  await expectRoute('AccountNotFound');
  await press('Use another way');
  await expectRoute(ONBOARDING.ONBOARDING);
  await press('I already have one', 'Continue with Telegram');
  await page.getByTestId(Status.ACCOUNT_NOT_FOUND_CREATE_BUTTON).click();
  await expectRoute('ChoosePassword');
});

it('asks for a new login when the session has expired after a password change, then opens with both', async () => {
  visitProviderAs('eve@example.com');
  const first = await renderApp();
  await oauthService.logIn(AuthConnection.Google, false);
  await Authentication.newWalletAndKeychain(PASSWORD, {
    currentAuthType: AuthenticationType.PASSWORD,
    oauth2Login: true,
  });
  await letSocialTokensExpire(worldUrl);
  const phone = await takeSnapshot();
  const change = { oldPassword: PASSWORD, newPassword: 'another password' };
  await Authentication.changePassword({ ...change, authType: AuthenticationType.PASSWORD });
  await first.stop();
  await control.run('social-auth', 'revokeAll', {});

  await restoreSnapshot(phone);
  await renderApp();
  await expectRoute(ONBOARDING.REHYDRATE);
  await submitPassword(change.newPassword);
  visitProviderAs('mallory@example.com');
  await press('Log in again');
  const refusal = page.getByText('Log in with the account that you created', { exact: false });
  await expect.element(refusal).toBeVisible();
  await press('OK');
  visitProviderAs('eve@example.com');
  await press('Log in again');
  await expect.element(button('Log in again')).not.toBeInTheDocument();
  await submitPassword(change.newPassword);
  await expectWallet();
});
