import { testWallets } from 'local-world/wallets';
import { parseEther, toHex } from 'viem';
import { expect, it } from 'vitest';
import { render } from 'vitest-browser-react';
import { lockedApp } from '~/actions/user';
import { ReduxService } from '~/core/redux/ReduxService';
import { RouteNames } from '~/navigation/routes';
import { simulatedPhone } from '~/platform/simulated-phone';
import { ConfirmationRowComponentIDs, ConfirmationSelectorsIDs } from '~/screens/Confirmations/testIds';
import { addPayingAccount } from '~/test/addPayingAccount';
import { getRouteName } from '~/test/currentRoute';
import { renderApp, renderSignedInApp } from '~/test/renderApp';
import { App } from './App';

it('starts on a new phone and leads to onboarding', async () => {
  const screen = await renderApp();
  await expect.element(screen.getByRole('button', { name: 'Create a wallet' })).toBeVisible();
  await expect.poll(() => ReduxService.store.getState().user.appServicesReady).toBe(true);
  await expect.poll(getRouteName).toBe(RouteNames.ONBOARDING.ONBOARDING);
});

it('reports that the disk does not respond, and continues when it does', async () => {
  simulatedPhone.set({ isFileStorageFailing: true });
  const screen = await renderApp();
  const retry = screen.getByRole('button', { name: 'Try again' });
  await expect.element(retry).toBeVisible();
  expect(ReduxService.store.getState().user.appServicesReady).toBe(false);

  simulatedPhone.set({ isFileStorageFailing: false });
  await retry.click();
  await expect.poll(() => ReduxService.store.getState().user.appServicesReady).toBe(true);
  await expect.element(retry).not.toBeInTheDocument();
});

it('returns to the same screen when the phone recreates the window', async () => {
  const first = await renderApp();
  await expect.element(first.getByRole('button', { name: 'Create a wallet' })).toBeVisible();
  await first.unmount();

  const second = await render(<App store={first.store} />);
  await expect.element(second.getByRole('button', { name: 'Create a wallet' })).toBeVisible();
});

it('shows a request above the home screen, and rejects it when the wallet locks', async () => {
  const app = await renderSignedInApp(testWallets.new);
  const { ask } = await addPayingAccount();
  const { result } = await ask({ to: testWallets.funded.addresses[0], value: toHex(parseEther('1')) });
  await expect.element(app.getByTestId(ConfirmationRowComponentIDs.HERO_AMOUNT)).toHaveTextContent('1 ETH');

  app.store.dispatch(lockedApp());
  await expect(result).rejects.toMatchObject({ code: 4001 });
  await expect.element(app.getByTestId(ConfirmationSelectorsIDs.CONTAINER)).not.toBeInTheDocument();
  await expect.element(app.getByTestId(ConfirmationSelectorsIDs.LOADER)).not.toBeInTheDocument();
});
