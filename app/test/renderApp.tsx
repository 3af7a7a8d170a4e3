import { type TestWallet, testWallets } from 'local-world/wallets';
import { onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { App } from '~/App';
import { RouteNames } from '~/navigation/routes';
import { LoginViewSelectors } from '~/screens/Login/testIds';
import { startStore } from '~/store/sagas/startStore';
import { ALL_TABLES } from '~/tables';
import { gatherTables } from '~/util/tables';
import { expectRoute } from './currentRoute';
import { endEngine } from './endEngine';
import { installWallet } from './startWallet';

/**
 * Starts the whole app with its sagas and screens, using the data on the phone. It is stopped at the end of the test.
 */
export async function renderApp() {
  gatherTables(ALL_TABLES);
  const started = startStore();
  const rendered = await render(<App store={started.store} />);
  let stopping: Promise<void> | undefined;
  const stopOnce = async () => {
    await rendered.unmount();
    await endEngine();
    await started.stop();
  };
  const stop = () => {
    stopping ??= stopOnce();
    return stopping;
  };
  onTestFinished(stop);
  return Object.assign(rendered, { store: started.store, stop });
}

/** Starts the whole app with a test wallet, and signs in on the login screen. */
export async function renderSignedInApp(wallet: TestWallet = testWallets.funded) {
  await installWallet(wallet);
  const app = await renderApp();
  await submitPassword(wallet.password);
  await expectRoute(RouteNames.WALLET_VIEW);
  return app;
}

export async function submitPassword(password: string): Promise<void> {
  await page.getByTestId(LoginViewSelectors.PASSWORD_INPUT).fill(password);
  await page.getByTestId(LoginViewSelectors.LOGIN_BUTTON_ID).click();
}
