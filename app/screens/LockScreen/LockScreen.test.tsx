import { toast } from '@nembra/design-system';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { setLockTime } from '~/actions/settings';
import { createSeedphraseModalNavDetails } from '~/components/UI/RecoveryPhrase';
import { placeInMiddle } from '~/components/UI/TuzoLoader/TuzoLoader';
import { DEFAULT_LOCK_TIMEOUT, MIN_LOCK_TIMEOUT_IN_FRONT, NEVER_LOCK } from '~/constants/lockTimes';
import { AppLockManager } from '~/core/AppLockManager';
import { Authentication, AuthenticationType } from '~/core/Authentication';
import { EngineHolder } from '~/core/Engine/holder';
import { askForPasskey } from '~/core/Passkeys';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { camera } from '~/platform/camera';
import { phoneNotifications } from '~/platform/notifications';
import { passkeys } from '~/platform/passkeys';
import { simulatedPhone } from '~/platform/simulated-phone';
import { steadyClock } from '~/platform/steady-clock';
import { AccountsMenuSelectorsIDs as MenuIDs } from '~/screens/Menu/testIds';
import { selectIsUnlocked } from '~/selectors/keyringController';
import { expectRoute, getRouteName } from '~/test/currentRoute';
import { pressBack } from '~/test/gestures';
import { renderSignedInApp, submitPassword } from '~/test/renderApp';
import { alerts, showAlert } from '~/util/alert';
import { untilUnlocked } from '~/util/untilUnlocked';

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it('covers the wallet whatever navigates back to it, and restores the open screen after the unlock', async () => {
  const { store } = await renderSignedInApp();
  await Authentication.storePassword(testWallets.funded.password, AuthenticationType.BIOMETRIC);
  store.dispatch(setLockTime(0));
  await page.getByTestId(MenuIDs.OPEN_BUTTON).click();
  await page.getByTestId(MenuIDs.LOCK).click();
  simulatedPhone.set({ appPhase: 'background' });
  await expectRoute(RouteNames.LOCK_SCREEN);
  await expect.element(page.getByRole('alertdialog')).not.toBeInTheDocument();

  const lockScreen = NavigationHolder.navigation?.getCurrentRoute();
  await pressBack();
  expect(NavigationHolder.navigation?.getCurrentRoute()).toEqual(lockScreen);

  // A covered screen may navigate like this when its work ends.
  NavigationHolder.navigation?.navigate(RouteNames.ONBOARDING.HOME_NAV, undefined, { pop: true });
  await expect.poll(() => NavigationHolder.navigation?.getCurrentRoute()).not.toEqual(lockScreen);
  await expectRoute(RouteNames.LOCK_SCREEN);

  simulatedPhone.set({ appPhase: 'active' });
  await expectRoute(RouteNames.ACCOUNTS_MENU);
  expect(EngineHolder.isUnlocked).toBe(true);
});

it('keeps late screens behind the lock screen, and off the login screen', async () => {
  const { store } = await renderSignedInApp();
  const navigation = NavigationHolder.navigation ?? expect.fail();
  const getOpenRoutes = () => navigation.getRootState()?.routes.map(({ name }) => name);
  const { LOCK_SCREEN, MODAL, ONBOARDING } = RouteNames;
  toast({ title: 'Savings was removed', hasNoTimeout: true });
  await expect.element(page.getByText('Savings was removed')).toBeVisible();
  store.dispatch(setLockTime(0));
  simulatedPhone.set({ appPhase: 'background' });
  await expectRoute(LOCK_SCREEN);
  await expect.element(page.getByText('Savings was removed')).not.toBeInTheDocument();

  showAlert({ title: 'Import this account?' });
  navigation.navigate(...createSeedphraseModalNavDetails());
  await expect.poll(getOpenRoutes).toEqual([ONBOARDING.HOME_NAV, LOCK_SCREEN, MODAL.ROOT_MODAL_FLOW, LOCK_SCREEN]);
  navigation.reset({ routes: [{ name: ONBOARDING.SUCCESS_FLOW }] });
  await expect.poll(getOpenRoutes).toEqual([ONBOARDING.SUCCESS_FLOW, LOCK_SCREEN]);
  await expect.element(page.getByRole('alertdialog')).not.toBeInTheDocument();

  // The phone has no stored password, so the lock screen could never open the wallet.
  simulatedPhone.set({ appPhase: 'active' });
  await expectRoute(ONBOARDING.LOGIN);
  expect(alerts.getShown()).toBeUndefined();
  for (const name of [ONBOARDING.HOME_NAV, ONBOARDING.SUCCESS_FLOW]) {
    const login = navigation.getCurrentRoute();
    navigation.navigate(name);
    await expect.poll(navigation.getCurrentRoute).not.toEqual(login);
    await expect.poll(getOpenRoutes).toEqual([ONBOARDING.LOGIN]);
  }
});

it('shows no toast while the wallet is locked, and shows them again once it is open', async () => {
  const { store } = await renderSignedInApp();
  store.dispatch(setLockTime(0));
  for (const [appPhase, cover] of [
    ['background', RouteNames.LOCK_SCREEN],
    ['active', RouteNames.ONBOARDING.LOGIN],
  ] as const) {
    simulatedPhone.set({ appPhase });
    await expectRoute(cover);
    await expect.poll(() => selectIsUnlocked(store.getState())).toBe(false);
    const onDismiss = vi.fn();
    toast({ title: 'Savings was removed', hasNoTimeout: true, onDismiss });
    await expect.poll(() => onDismiss).toHaveBeenCalled();
    await expect.element(page.getByText('Savings was removed')).not.toBeInTheDocument();
  }

  void untilUnlocked().then(() => toast({ title: 'Nothing was bought', hasNoTimeout: true }));
  await submitPassword(testWallets.funded.password);
  await expectRoute(RouteNames.WALLET_VIEW);
  await expect.element(page.getByText('Nothing was bought')).toBeVisible();
  await expect.poll(() => selectIsUnlocked(store.getState())).toBe(true);
  toast({ title: 'Address copied', hasNoTimeout: true });
  await expect.element(page.getByText('Address copied')).toBeVisible();
});

it('locks a wallet that is left untouched in the foreground, unless the user chose never', async () => {
  const { store } = await renderSignedInApp();
  const touch = () =>
    page
      .getByTestId(MenuIDs.OPEN_BUTTON)
      .element()
      .parentElement?.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
  const lock = vi.spyOn(EngineHolder.context.KeyringController, 'setLocked');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });

  AppLockManager.noteUse();
  store.dispatch(setLockTime(NEVER_LOCK));
  vi.advanceTimersByTime(MIN_LOCK_TIMEOUT_IN_FRONT);
  store.dispatch(setLockTime(5000));
  AppLockManager.noteUse();
  vi.advanceTimersByTime(MIN_LOCK_TIMEOUT_IN_FRONT - 1);
  touch();
  vi.advanceTimersByTime(MIN_LOCK_TIMEOUT_IN_FRONT - 1);
  expect(lock).not.toHaveBeenCalled();
  expect(getRouteName()).toBe(RouteNames.WALLET_VIEW);

  vi.advanceTimersByTime(1);
  vi.useRealTimers();
  await expectRoute(RouteNames.ONBOARDING.LOGIN);
  expect(EngineHolder.isUnlocked).toBe(false);
});

it('counts the time away even if the clock was set back to just after leaving', async () => {
  const { store } = await renderSignedInApp();
  store.dispatch(setLockTime(60_000));
  const lock = vi.spyOn(EngineHolder.context.KeyringController, 'setLocked');
  const now = vi.spyOn(steadyClock, 'now');
  for (const [awayMs, locks] of [
    [59_000, 0],
    [60_000, 1],
  ] as const) {
    now.mockReturnValue(0);
    simulatedPhone.set({ appPhase: 'background' });
    now.mockReturnValue(awayMs);
    simulatedPhone.set({ appPhase: 'active' });
    expect(lock).toHaveBeenCalledTimes(locks);
  }
  await expectRoute(RouteNames.ONBOARDING.LOGIN);
});

it('does not count a passkey prompt as time away, unless it stays open too long', async () => {
  const { store } = await renderSignedInApp();
  store.dispatch(setLockTime(0));
  const { KeyringController, PasskeyController } = EngineHolder.context;
  const lock = vi.spyOn(KeyringController, 'setLocked');
  const now = vi.spyOn(steadyClock, 'now');
  vi.spyOn(PasskeyController, 'generateAuthenticationOptions').mockReturnValue({} as never);
  for (const [awayMs, locks] of [
    [DEFAULT_LOCK_TIMEOUT - 1, 0],
    [DEFAULT_LOCK_TIMEOUT, 1],
  ] as const) {
    vi.spyOn(passkeys, 'get').mockImplementation(async () => {
      now.mockReturnValue(0);
      simulatedPhone.set({ appPhase: 'background' });
      now.mockReturnValue(awayMs);
      simulatedPhone.set({ appPhase: 'active' });
      return undefined;
    });
    await askForPasskey();
    expect(lock).toHaveBeenCalledTimes(locks);
  }
  await expectRoute(RouteNames.ONBOARDING.LOGIN);
});

it('does not count a permission prompt as time away', async () => {
  const { store } = await renderSignedInApp();
  store.dispatch(setLockTime(0));
  const lock = vi.spyOn(EngineHolder.context.KeyringController, 'setLocked');
  for (const ask of [camera.requestAccess, phoneNotifications.requestPermission]) {
    const answer = ask();
    simulatedPhone.set({ appPhase: 'background' });
    simulatedPhone.set({ appPhase: 'active' });
    await answer;
  }
  expect(lock).not.toHaveBeenCalled();
  simulatedPhone.set({ appPhase: 'background' });
  expect(lock).toHaveBeenCalledOnce();
});

it('places the logo on whole pixels', () => {
  expect(placeInMiddle({ width: 411, height: 892 })).toMatchObject({ left: 134, top: 375 });
});
