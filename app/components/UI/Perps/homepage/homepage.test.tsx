/*
 * Renders the perps slot of the home page with a funded test wallet and checks it against the
 * controlled world. One test follows a SOL position from its opening to the route that a tap on
 * its row leads to, the other counts account subscriptions while navigating away and back. Both go
 * through `openHome`, which renders first and then connects as the wallet root.
 */
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { ScrollView } from 'react-native';
import { expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { getStreamManagerInstance, PERPS_CONNECTION_SOURCE, PerpsConnectionManager } from '~/core/Perps';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { usePerpsSlice } from '../usePerpsSlice';
import { HomepagePerpsHomeSlot } from './PerpsSection';

const SOON = { timeout: 40_000 };
function Home() {
  usePerpsSlice();
  return (
    <ScrollView>
      <HomepagePerpsHomeSlot sectionIndex={2} totalSectionsLoaded={5} />
    </ScrollView>
  );
}

/** The connection source of the signed-in app: only the perps screens subscribe to all streams. */
const asApp = { source: PERPS_CONNECTION_SOURCE.WALLET_ROOT_MOUNT };

async function openHome(): Promise<void> {
  await renderFeature({ home: Home }, testWallets.funded);
  // Registered before the connect, so that the disconnect also runs if connecting fails.
  onTestFinished(() => PerpsConnectionManager.disconnect(asApp));
  await PerpsConnectionManager.connect(asApp);
}

it("shows the user's positions, hides amounts in privacy mode, and opens perps", async () => {
  const wallet = testWallets.funded.addresses[0];
  // The position exists before the home renders, so the row only has to wait for the stream.
  await controlWorld(worldUrl).run('hyperliquid', 'openCross', { wallet, coin: 'SOL', size: '1' });
  await openHome();
  const row = page.getByTestId('homepage-perps-position-SOL');
  // Amounts must show up first. Otherwise the privacy check below would also pass on a row that
  // has not loaded its amounts yet.
  await expect.element(row, SOON).toHaveTextContent(/\$/);
  Engine.context.PreferencesController.setPrivacyMode(true);
  await expect.element(row).not.toHaveTextContent(/\$\d/);
  await row.click();
  // The pattern depends on the order of the keys: `symbol` comes first, and `source` directly
  // follows `initialTab`.
  await expect
    .poll(() => JSON.stringify(NavigationHolder.navigation?.getCurrentRoute()?.params))
    .toMatch(/"symbol":"SOL".*"initialTab":"position","source":"section_position"/);
});

it('subscribes to the account only while the home is visible', async () => {
  const { account } = getStreamManagerInstance();
  // Bound before the spy is installed, so that the replacement calls the real method and not
  // itself.
  const subscribe = account.subscribe.bind(account);
  let followers = 0;
  const follow = vi.spyOn(account, 'subscribe').mockImplementation((options) => {
    followers++;
    const leave = subscribe(options);
    return () => {
      followers--;
      leave();
    };
  });
  onTestFinished(() => follow.mockRestore());
  await openHome();
  await expect.poll(() => followers, SOON).toBeGreaterThan(0);
  NavigationHolder.navigation?.navigate(RouteNames.SETTINGS_VIEW);
  await expect.poll(() => followers).toBe(0);
  NavigationHolder.navigation?.goBack();
  await expect.poll(() => followers).toBeGreaterThan(0);
});
