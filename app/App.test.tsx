import { expect, it } from 'vitest';
import { render } from 'vitest-browser-react';
import { ReduxService } from '~/core/redux/ReduxService';
import { RouteNames } from '~/navigation/routes';
import { simulatedPhone } from '~/platform/simulated-phone';
import { getRouteName, renderApp } from '~/test/renderApp';
import { App } from './App';

it('starts on a new phone and leads to onboarding', async () => {
  const screen = await renderApp();
  await expect.element(screen.getByRole('button', { name: 'Create a wallet' })).toBeVisible();
  await expect.poll(() => ReduxService.store.getState().user.appServicesReady).toBe(true);
  await expect.poll(getRouteName).toBe(RouteNames.ONBOARDING.ONBOARDING);
});

it('says so when the disk does not answer, and goes on when it does', async () => {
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

it('finds its way again when the phone draws its window anew', async () => {
  const first = await renderApp();
  await expect.element(first.getByRole('button', { name: 'Create a wallet' })).toBeVisible();
  await first.unmount();

  const second = await render(<App store={first.store} />);
  await expect.element(second.getByRole('button', { name: 'Create a wallet' })).toBeVisible();
});
