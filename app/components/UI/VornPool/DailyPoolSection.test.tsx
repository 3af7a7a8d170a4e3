import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { expect, it, onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { VornPage, type VornPageContext } from '~/components/UI/VornProgramme';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { getVornInviterPolicy, getVornPublicConfig, registerVornWallet, signVornMessage } from '~/util/vorn';
import { DailyPoolSection } from './DailyPoolSection';
import { VornPoolSelectorsIDs as IDs } from './testIds';
import { useVornDailyPool } from './useVornDailyPool';

const Pool = (context: VornPageContext) => <DailyPoolSection {...context} dailyPool={useVornDailyPool(context)} />;
const PoolPage = () => <VornPage>{(context) => <Pool {...context} />}</VornPage>;

async function openPool(scenario: string, days: number): Promise<void> {
  const { run, setScenario } = controlWorld(worldUrl);
  const [wallet] = testWallets.new.addresses;
  // The chain starts at the first request.
  await getVornPublicConfig({ timeoutMs: 60_000 });
  await setScenario('vorn', scenario);
  onTestFinished(async () => {
    await setScenario('vorn', 'normal');
  });
  await run('vorn', 'recordPurchase', { wallet, usdt: '1000' });
  for (let day = 0; day < days; day++) await run('vorn', 'settleDay', {});
  await renderFeature({ screens: { [RouteNames.ECOSYSTEM]: { getComponent: () => PoolPage } } }, testWallets.new);
  await registerVornWallet({ wallet, policy: await getVornInviterPolicy(), signMessage: signVornMessage });

  NavigationHolder.navigation?.navigate(RouteNames.ECOSYSTEM);
  await page.getByTestId(IDs.SECTION).click();
}

it('lists all records of an older pool, which has no page of its own for them', async () => {
  await openPool('older-pool', 5);
  await expect.poll(() => page.getByTestId(/^vorn-pool-record-/).elements().length).toBe(5);
  await expect.element(page.getByTestId(IDs.RECORDS)).not.toBeInTheDocument();
});

it('asks for no amount while the programme lets nothing be redeemed', async () => {
  await openPool('paused', 1);
  await expect.element(page.getByText('VORN has paused this for now.')).toBeVisible();
  await expect.element(page.getByTestId(IDs.BALANCE)).toHaveTextContent(/[1-9]/);
  await expect.element(page.getByTestId(IDs.AMOUNT)).not.toBeInTheDocument();
  await expect.element(page.getByTestId(IDs.REDEEM)).not.toBeInTheDocument();
});
