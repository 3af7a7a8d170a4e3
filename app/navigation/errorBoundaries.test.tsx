/*
 * Checks how far an error while drawing spreads: to one screen, to one part of the home screen, or
 * to the whole interface. Most tests share the component `Broken`, which throws as long as
 * `isBroken` is true. A test sets the flag before it renders, waits for the failure notice, clears
 * the flag and then presses the retry button. The error logger is replaced by a spy, which keeps
 * the output quiet and records what would be reported.
 */
import { toast } from '@nembra/design-system';
import { TEST_MNEMONIC } from '@nembra/test-kit';
import { Text } from 'react-native';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { dismissAlert, showAlert } from '~/actions/alert';
import { WalletViewSelectorsIDs } from '~/components/UI/Tokens/testIds';
import { WalletView } from '~/screens/Wallet';
import { HOME_TABLES } from '~/tables/home';
import { expectRoute } from '~/test/currentRoute';
import { button, pressBack } from '~/test/gestures';
import { renderSignedInApp } from '~/test/renderApp';
import { renderScreen } from '~/test/renderScreen';
import { startSignedInWallet } from '~/test/startWallet';
import { AppLogger } from '~/util/logger';
import { createStack } from '~/util/navigation/createStack';
import { NavigationHolder } from './NavigationHolder';
import { RouteNames } from './routes';

// Restores the logger only. `isBroken` keeps its last value, so whoever renders `Broken` sets it
// first.
afterEach(() => vi.restoreAllMocks());

/**
 * A locator searches anew at each use, so one constant serves all tests.
 */
const failure = page.getByTestId('drawing-failed');

/**
 * Read during rendering: a change shows only after the component is drawn again, as by a retry.
 */
let isBroken = true;
const Below = () => <Text>Below</Text>;
function Broken() {
  if (isBroken) throw new Error('No date');
  return <Text>Mended</Text>;
}

async function openBrokenScreen(name: typeof RouteNames.LOCK_SCREEN | typeof RouteNames.TRANSACTIONS_VIEW) {
  const report = vi.spyOn(AppLogger, 'error').mockReturnValue();
  isBroken = true;
  // `Below` comes first and is what the stack shows at the start. The failing screen is opened on
  // top of it, so there is something to go back to.
  await renderScreen(
    createStack({ [RouteNames.WALLET.HOME]: { getComponent: () => Below }, [name]: { getComponent: () => Broken } }),
  );
  // The test phrase stands for a secret that a caller passes by mistake. The route types have no
  // such field, hence the cast.
  NavigationHolder.navigation?.navigate(name, { seed: TEST_MNEMONIC } as never);
  await expect.element(failure).toBeVisible();
  return report;
}

it('a screen that fails can be left or retried, and its report contains no parameters', async () => {
  const report = await openBrokenScreen(RouteNames.TRANSACTIONS_VIEW);
  expect(report).toHaveBeenCalledWith(
    new Error('No date'),
    expect.objectContaining({ View: RouteNames.TRANSACTIONS_VIEW }),
  );
  // An Error becomes {} in JSON, so this covers the other arguments. The message itself is fixed
  // by the expectation above.
  expect(JSON.stringify(report.mock.calls)).not.toContain(TEST_MNEMONIC);
  expect(failure.element()).not.toHaveTextContent('No date');
  await button('Back').click();
  await expect.element(page.getByText('Below')).toBeVisible();

  // The flag is still true, so the screen fails again when it is opened anew, this time for the
  // retry.
  NavigationHolder.navigation?.navigate(RouteNames.TRANSACTIONS_VIEW);
  await expect.element(failure).toBeVisible();
  isBroken = false;
  await button('Try again').click();
  await expect.element(page.getByText('Mended', { exact: true })).toBeVisible();
});

it('an unhandled navigation action is reported without its parameters', async () => {
  const report = vi.spyOn(AppLogger, 'error').mockReturnValue();
  await renderScreen(Below);
  // The payload has a name, so the action is not taken for a harmless one, and the report is made
  // of the action type and that name.
  NavigationHolder.navigation?.navigate('NoSuchScreen' as never, { seed: TEST_MNEMONIC } as never);
  expect(report).toHaveBeenCalledWith(new Error('No navigator takes NAVIGATE NoSuchScreen'));
  expect(JSON.stringify(report.mock.calls)).not.toContain(TEST_MNEMONIC);
});

it('a lock screen that fails still covers the wallet', async () => {
  await openBrokenScreen(RouteNames.LOCK_SCREEN);
  expect(button('Back').query()).toBeNull();
  const onDismiss = vi.fn();
  // A toast could show wallet data above the failed lock, so it has to be dismissed at once.
  toast({ title: 'Savings received 5 ETH', onDismiss });
  expect(onDismiss).toHaveBeenCalledOnce();
  await pressBack();
  // `Below` lies under the lock in this stack, so a back press that was obeyed would change the
  // current route.
  expect(NavigationHolder.navigation?.getCurrentRoute()?.name).toBe(RouteNames.LOCK_SCREEN);
});

it('the home screen survives errors of a section, a notice and a button', async () => {
  vi.spyOn(AppLogger, 'error').mockReturnValue();
  isBroken = true;
  const { store } = await startSignedInWallet();
  // Three parts fail at once, each in a different place, while the real sections stay in the table
  // after the broken one.
  const home = {
    ...HOME_TABLES,
    headerButtons: { broken: () => Broken },
    notices: { broken: () => Broken },
    sections: { broken: () => Broken, ...HOME_TABLES.sections },
  };
  await renderScreen(WalletView, { store, tables: { home: () => home } });
  await expect.element(page.getByTestId('section-failed')).toBeVisible();
  await expect.element(button('Receive')).toBeVisible();
  isBroken = false;
  await page.getByTestId('section-failed').getByRole('button', { name: 'Try again' }).click();
  await expect.element(page.getByText('Mended', { exact: true })).toBeVisible();
});

it('the unlocked wallet survives an error of the whole interface', async () => {
  vi.spyOn(AppLogger, 'error').mockReturnValue();
  const { store } = await renderSignedInApp();
  // This alert is rendered above all screens, and React throws for an object as text.
  store.dispatch(showAlert({ isVisible: true, autodismiss: null, content: null, data: { msg: {} } } as never));
  await expect.element(failure).toBeVisible();
  // The alert has to leave the store before the retry, or the same object would be drawn and throw
  // again.
  store.dispatch(dismissAlert());
  await button('Try again').click();
  await expectRoute(RouteNames.WALLET_VIEW);
  await expect.element(page.getByTestId(WalletViewSelectorsIDs.WALLET_CONTAINER)).toBeVisible();
});
