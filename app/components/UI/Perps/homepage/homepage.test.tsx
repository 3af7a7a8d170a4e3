import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { ScrollView } from 'react-native';
import { beforeEach, expect, it, onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { PerpsConnectionManager } from '~/core/Perps';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { usePerpsSlice } from '../usePerpsSlice';
import { HomepagePerpsHomeSlot } from './PerpsSection';

const SOON = { timeout: 40_000 };
const control = controlWorld(worldUrl);
function Home() {
  usePerpsSlice();
  return (
    <ScrollView>
      <HomepagePerpsHomeSlot sectionIndex={2} totalSectionsLoaded={5} />
    </ScrollView>
  );
}

async function openHome(): Promise<void> {
  await renderFeature({ home: Home }, testWallets.funded);
  onTestFinished(() => PerpsConnectionManager.disconnect());
  await PerpsConnectionManager.connect();
}

beforeEach(() => page.viewport(412, 915));

it('shows what the user holds at the exchange, hides its figures when asked, and leads to it', async () => {
  const wallet = testWallets.funded.addresses[0];
  await control.run('hyperliquid', 'openCross', { wallet, coin: 'SOL', size: '1' });
  await openHome();
  const row = page.getByTestId('homepage-perps-position-SOL');
  await expect.element(row, SOON).toHaveTextContent(/\$/);
  Engine.context.PreferencesController.setPrivacyMode(true);
  await expect.element(row).not.toHaveTextContent(/\$\d/);
  await row.click();
  await expect
    .poll(() => JSON.stringify(NavigationHolder.navigation?.getCurrentRoute()?.params))
    .toMatch(/"symbol":"SOL".*"initialTab":"position","source":"section_position"/);
});

it('hears nothing of the exchange while another screen is in front, and catches up afterwards', async () => {
  const countSubscriptions = () => control.run('hyperliquid', 'countSubscriptions', {});
  await openHome();
  await expect.poll(countSubscriptions, SOON).toBeGreaterThan(0);
  NavigationHolder.navigation?.navigate(RouteNames.SETTINGS_VIEW);
  await expect.poll(countSubscriptions, SOON).toBe(0);
  NavigationHolder.navigation?.goBack();
  await expect.poll(countSubscriptions, SOON).toBeGreaterThan(0);
});
