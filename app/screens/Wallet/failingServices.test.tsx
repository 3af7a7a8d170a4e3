import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { expect, it, onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { HomepageDiscoveryPillsTestIds } from '~/components/UI/DiscoveryPills';
import { HomepageBalanceBreakdownTestIds } from '~/components/UI/Homepage';
import { getAssetTestId } from '~/components/UI/Tokens';
import { HOME_TABLES } from '~/tables/home';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { WalletView } from './WalletView';

const SOON = { timeout: 60_000 };
const control = controlWorld(worldUrl);
const SERVICES = ['digest', 'content', 'marketing', 'polymarket', 'hyperliquid', 'money-account'];

it('shows the total, the tokens and the buttons while the services of all other sections fail', async () => {
  onTestFinished(async () => {
    for (const service of SERVICES) await control.setScenario(service, 'normal');
  });
  for (const service of SERVICES) await control.setScenario(service, 'down');
  await renderFeature({ home: WalletView, tables: { home: () => HOME_TABLES } }, testWallets.funded);
  await expect.element(page.getByTestId(getAssetTestId('ETH')).first(), SOON).toHaveTextContent(/\$\d/);
  await expect.element(page.getByTestId(HomepageBalanceBreakdownTestIds.HERO_CONTENT), SOON).toHaveTextContent(/\$\d/);
  await expect.element(page.getByTestId(HomepageDiscoveryPillsTestIds.CONTAINER), SOON).toBeVisible();
});
