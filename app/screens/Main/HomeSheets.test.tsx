/*
 * Checks the rules for sheets over the home screen with a small table of its own: one sheet after
 * each unlock, in the table's order, and none while a dialog or another screen covers the home.
 * The table also holds a watcher and sheets that throw, to prove that they do not stop the rest.
 */
import { Dialog } from '@nembra/design-system';
import { testWallets } from 'local-world/wallets';
import { useState } from 'react';
import { expect, it, onTestFinished } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Authentication } from '~/core/Authentication';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { renderScreen } from '~/test/renderScreen';
import { startSignedInWallet } from '~/test/startWallet';
import { HOME_SHEET_DELAY_MS } from './HomeSheets';
import { Main } from './Main';
import type { HomeSheet } from './tables';

/**
 * Twice the delay is 1200 ms, long enough for a sheet to open if it were going to. Without this
 * wait, a check that nothing opened would pass too early.
 */
const linger = () => new Promise((resolve) => setTimeout(resolve, 2 * HOME_SHEET_DELAY_MS));

function Home() {
  const [isAsking, setIsAsking] = useState(true);
  return (
    <Main>
      {isAsking ? (
        <Dialog title="A question" onDismiss={() => setIsAsking(false)}>
          {null}
        </Dialog>
      ) : null}
    </Main>
  );
}

it('opens one sheet after each unlock, in order, and only over the uncovered home screen', async () => {
  const wallet = await startSignedInWallet(testWallets.new);
  onTestFinished(wallet.stop);
  const opened: string[] = [];
  const sheet = (name: string) => (): HomeSheet => ({
    useIsDue: () => !opened.includes(name),
    open() {
      // The name is recorded before push throws, so the test can see that its turn came.
      opened.push(name);
      if (name === 'push') fail();
    },
  });
  const fail = () => {
    throw new Error('broken');
  };
  const main = {
    watchers: { broken: () => fail },
    homeSheets: {
      broken: () => ({ useIsDue: fail, open: fail }),
      notDue: () => ({ useIsDue: () => false, open: fail }),
      consent: sheet('consent'),
      push: sheet('push'),
    },
  };
  await renderScreen(Home, { store: wallet.store, tables: { main: () => main } });
  await expect.element(page.getByText('A question')).toBeVisible();
  await linger();
  expect(opened).toEqual([]);

  await userEvent.keyboard('{Escape}');
  await expect.poll(() => opened).toEqual(['consent']);
  await linger();
  expect(opened).toEqual(['consent']);

  // The wallet is unlocked again while the settings are in front, so push must wait, although the
  // new unlock entitles it to open.
  NavigationHolder.navigation?.navigate(RouteNames.SETTINGS_VIEW);
  await Authentication.lockApp({ reset: false, navigateToLogin: false });
  await Authentication.unlockWallet({ password: testWallets.new.password });
  await linger();
  expect(opened).toEqual(['consent']);
  NavigationHolder.navigation?.goBack();
  await expect.poll(() => opened).toEqual(['consent', 'push']);
});
