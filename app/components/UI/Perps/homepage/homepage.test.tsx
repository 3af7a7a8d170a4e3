import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { ScrollView } from 'react-native';
import { beforeEach, expect, it, onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { PerpsConnectionManager } from '~/core/Perps';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { HomepagePerpsHomeSlot } from './PerpsSection';

const SOON = { timeout: 40_000 };
const Home = () => (
  <ScrollView>
    <HomepagePerpsHomeSlot sectionIndex={2} totalSectionsLoaded={5} />
  </ScrollView>
);

beforeEach(() => page.viewport(412, 915));

it('shows what the user holds at the exchange, hides its figures when asked, and leads to it', async () => {
  const wallet = testWallets.funded.addresses[0];
  await controlWorld(worldUrl).run('hyperliquid', 'openCross', { wallet, coin: 'SOL', size: '1' });
  await renderFeature({ home: Home }, testWallets.funded);
  onTestFinished(() => PerpsConnectionManager.disconnect());
  await PerpsConnectionManager.connect();
  const row = page.getByTestId('homepage-perps-position-SOL');
  await expect.element(row, SOON).toHaveTextContent(/\$/);
  Engine.context.PreferencesController.setPrivacyMode(true);
  await expect.element(row).not.toHaveTextContent(/\$\d/);
  await row.click();
  await expect
    .poll(() => JSON.stringify(NavigationHolder.navigation?.getCurrentRoute()?.params))
    .toMatch(/"symbol":"SOL".*"initialTab":"position","source":"section_position"/);
});
