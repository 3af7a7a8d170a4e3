/*
 * Drives the signed-in app in a browser, from the menu button to the resulting route, alert or
 * wallet state. `openMenu` comes first in each test, while `scan` and `answer` replace the camera
 * and the user's reply to an alert. Apart from a spy on analytics and a replaced link handler, the
 * tests check the state that the app itself reaches.
 */
import { KeyringTypes } from '@nembra/keyring-controller';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import { setAllowLoginWithRememberMe } from '~/actions/security';
import { SupportConsentSelectorsIDs } from '~/components/UI/Consent/testIds';
import { HelpLinks } from '~/constants/urls';
import { KestlyticsEvents } from '~/core/Analytics';
import { Authentication, AuthenticationType } from '~/core/Authentication';
import { EngineHolder } from '~/core/Engine/holder';
import { EngineService } from '~/core/EngineService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { QRScannerSelectorsIDs } from '~/screens/QRScanner/testIds';
import { walletServices } from '~/store/sagas/services';
import { addMoxelAccount } from '~/test/addMoxelAccount';
import { expectRoute } from '~/test/currentRoute';
import { renderSignedInApp } from '~/test/renderApp';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { AccountsMenuSelectorsIDs as IDs } from './testIds';

const { password, recoveryPhrase } = testWallets.funded;
const answer = (name: string) => page.getByRole('alertdialog').getByRole('button', { name }).click();

async function openMenu() {
  const app = await renderSignedInApp();
  await page.getByTestId(IDs.OPEN_BUTTON).click();
  return app;
}

/**
 * Text goes in through the paste field, so no camera is needed. The menu must be on screen, as its
 * scan button starts the scan.
 */
async function scan(text: string): Promise<void> {
  await page.getByTestId(IDs.SCAN_BUTTON).click();
  await page.getByTestId(QRScannerSelectorsIDs.PASTE_FIELD).fill(text);
  await page.getByTestId(QRScannerSelectorsIDs.CONTINUE_BUTTON).click();
}

afterEach(() => vi.restoreAllMocks());

it('opens support each time, with only the data that the user has allowed', async () => {
  await openMenu();
  const { DECLINE_BUTTON, SHARE_BUTTON } = SupportConsentSelectorsIDs;
  // The third round declines again after consent was given, which shows that an earlier yes is not
  // reused.
  for (const [button, url] of [
    [DECLINE_BUTTON, HelpLinks.SUPPORT],
    [SHARE_BUTTON, expect.stringMatching(/[?&]version=[\d.]+/)],
    [DECLINE_BUTTON, HelpLinks.SUPPORT],
  ]) {
    await page.getByTestId(IDs.SUPPORT).click();
    await page.getByTestId(button).click();
    await expectRoute(RouteNames.WEBVIEW.SIMPLE);
    expect(NavigationHolder.navigation?.getCurrentRoute()?.params).toEqual({ url });
    // Back to the menu, where the next round looks for the support row.
    NavigationHolder.navigation?.goBack();
  }
});

it('locks after a confirmation, and keeps the fingerprint login', async () => {
  await openMenu();
  await Authentication.storePassword(password, AuthenticationType.BIOMETRIC);
  const track = vi.spyOn(analytics, 'trackEvent');
  const { name } = AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.NAVIGATION_TAPS_LOGOUT).build();
  // Counts at the moment of the call, so the same function serves before and after the lock.
  const countLogouts = () => track.mock.calls.filter(([event]) => event.name === name).length;

  await page.getByTestId(IDs.LOCK).click();
  await answer('Not now');
  // After a refusal the wallet is still open, and no logout has been tracked.
  expect([EngineHolder.isUnlocked, countLogouts()]).toEqual([true, 0]);

  await page.getByTestId(IDs.LOCK).click();
  await answer('Lock');
  await expectRoute(RouteNames.ONBOARDING.LOGIN);
  expect([EngineHolder.isUnlocked, countLogouts()]).toEqual([false, 1]);
  // The login must be the only route left, or a back gesture would lead to the signed-in screens.
  expect(NavigationHolder.navigation?.canGoBack()).toBe(false);
  expect(await Authentication.getType()).toMatchObject({ currentAuthType: AuthenticationType.BIOMETRIC });
});

it('deletes the remembered password when the wallet is locked by hand', async () => {
  const { store } = await openMenu();
  await Authentication.storePassword(password, AuthenticationType.REMEMBER_ME);
  store.dispatch(setAllowLoginWithRememberMe(true));
  await page.getByTestId(IDs.LOCK).click();
  await answer('Lock');
  await expectRoute(RouteNames.ONBOARDING.LOGIN);
  // Without an argument, unlocking depends on a stored password; the rejection shows that none is
  // left.
  await expect(Authentication.unlockWallet()).rejects.toThrow();
});

it('treats scanned text as a link, but never a recovery phrase', async () => {
  const parse = vi.fn(async () => undefined);
  const { deeplinks } = walletServices;
  walletServices.deeplinks = { start: () => undefined, parse };
  // `restoreAllMocks` does not undo a plain assignment, so the real link handler is put back here.
  onTestFinished(() => void Object.assign(walletServices, { deeplinks }));
  await openMenu();

  await scan(recoveryPhrase);
  await expect.element(page.getByRole('alertdialog')).toHaveTextContent('It holds a recovery phrase');
  await answer('OK');
  await scan('https://example.com/pay');
  // Links are passed on after a delay, hence the poll. Comparing the whole list of calls also
  // proves that the recovery phrase never reached the handler.
  await expect.poll(() => parse.mock.calls).toEqual([['https://example.com/pay', { origin: 'qr-code' }]]);
});

it('imports a scanned private key only after a confirmation', async () => {
  await openMenu();
  // Reads the engine on each call, since the keyrings change during the test. Imported keys are
  // held in keyrings of the simple type.
  const countKeys = () => {
    const { keyrings } = EngineHolder.state.KeyringController;
    return keyrings.filter(({ type }) => type === KeyringTypes.simple).length;
  };
  const before = countKeys();
  // Two hex digits repeated 32 times make 64 digits, the length of a 32-byte private key.
  await scan('ab'.repeat(32));
  await answer('Cancel');
  expect(countKeys()).toBe(before);

  await scan('ab'.repeat(32));
  await answer('Yes');
  await expectRoute('ImportPrivateKeySuccess');
  expect(countKeys()).toBe(before + 1);
});

it('starts a payment to a scanned address of any chain on which the account can send', async () => {
  await openMenu();
  // Despite its query, this goes to the send flow: only `ethereum:` requests are opened as links
  // ahead of the address check.
  const address = `solana:${testWallets.blocked.solana}?amount=1`;
  // Accounts on other chains are added automatically, after some time.
  await addMoxelAccount();
  // The scan action reads accounts from the Redux store, so the engine's state is flushed before
  // the first scan.
  EngineService.flushState();
  // The second pass scans a bare address, without scheme or amount, and must end on the same
  // screen.
  for (const scanned of [address, testWallets.blocked.addresses[0]]) {
    await scan(scanned);
    await expectRoute(RouteNames.SEND.ASSET);
    NavigationHolder.navigation?.goBack();
  }
});
