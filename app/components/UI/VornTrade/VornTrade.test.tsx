/*
 * Runs the swap page in a browser against a local world whose VORN service can be switched between
 * scenarios. The first test goes through the obstacles one after another, each building on the
 * state left by the last, so its steps can't be reordered. The second checks that navigation
 * reaches the page from a screen above the tabs.
 */
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { expect, it, onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { openSwaps } from '~/components/UI/Bridge';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { expectRoute } from '~/test/currentRoute';
import { renderFeature } from '~/test/renderFeature';
import { Empty } from '~/test/renderScreen';
import { worldUrl } from '~/test/worldUrl';
import { SwapBridgeNavigationLocation } from '~/util/swaps';
import {
  getVornInviterPolicy,
  getVornPublicConfig,
  getVornReferralProfile,
  registerVornWallet,
  signVornMessage,
  withRestoredVornSession,
} from '~/util/vorn';
import { VornSwapPage } from './index';

const OPTIMISM = '0xa';
const [wallet] = testWallets.new.addresses;
const play = (scenario: string) => controlWorld(worldUrl).setScenario('vorn', scenario);

it('fixes with one press whatever prevents the wallet from using the programme', async () => {
  // Registered before anything can fail, because the scenario lives outside the test and would
  // otherwise stay changed for whatever runs next.
  onTestFinished(async () => {
    await play('normal');
  });
  // The chain starts at the first request.
  const { chainId } = await getVornPublicConfig({ timeoutMs: 60_000 });
  // The wallet is registered while the service still answers, and the network is removed before
  // the page opens, so that obstacle is waiting once the service is back.
  await renderFeature({ screens: { [RouteNames.VORN_SWAP]: { getComponent: () => VornSwapPage } } }, testWallets.new);
  await registerVornWallet({ wallet, policy: await getVornInviterPolicy(), signMessage: signVornMessage });
  Engine.context.NetworkController.removeNetwork(OPTIMISM);

  // The scenario has to change before navigating, so that the page's first requests fail.
  await play('down');
  NavigationHolder.navigation?.navigate(RouteNames.VORN_SWAP);
  await expect.element(page.getByText("VORN isn't answering.")).toBeVisible();
  await play('normal');
  await page.getByRole('button', { name: 'Try again' }).click();

  // The balance appears only after the network has been added again, so waiting for it also makes
  // the check of the controller below reliable.
  await page.getByRole('button', { name: 'Turn on Optimism' }).click();
  await expect.element(page.getByText('Balance 0 USDT')).toBeVisible();
  expect(Engine.context.NetworkController.getNetworkConfigurationByChainId(OPTIMISM)).toBeDefined();

  // The button's label says that other networks will be shown too.
  Engine.context.NetworkEnablementController.enableNetwork('0x1');
  // Enabling only another network brings up this button, and pressing it must make Optimism
  // enabled again.
  await page.getByRole('button', { name: 'Show all popular networks' }).click();
  await expect.element(page.getByText('your wallet shows other networks only')).not.toBeInTheDocument();
  expect(Engine.context.NetworkEnablementController.isNetworkEnabled(OPTIMISM)).toBe(true);

  await play('unauthorized');
  // The page makes no request by itself at this point, so the test sends one. Its rejection ends
  // the session, and the open page must notice that.
  await expect(
    withRestoredVornSession(wallet, chainId, (session) => getVornReferralProfile(session)),
  ).rejects.toThrow();
  await expect.element(page.getByText('Your VORN sign-in has ended.')).toBeVisible();
  await play('normal');
  await page.getByRole('button', { name: 'Sign in again' }).click();
  await expect.element(page.getByText('Your VORN sign-in has ended.')).not.toBeInTheDocument();
});

// The swap route is registered among the tabs and the asset screen outside them, so openSwaps has
// to get from one navigator to the other.
it("opens from the token's page, which is above the tabs", async () => {
  const empty = { getComponent: () => Empty };
  const { store } = await renderFeature({
    tabs: { [RouteNames.VORN_SWAP]: empty },
    screens: { AssetStackFlow: empty },
  });
  const { navigate } = NavigationHolder.navigation!;
  navigate('AssetStackFlow');
  await expectRoute('AssetStackFlow');
  // The symbol and chain describe VORN on Optimism, for which openSwaps should choose the VORN
  // page.
  const sourceToken = {
    symbol: 'VORN',
    address: testWallets.new.addresses[0],
    chainId: OPTIMISM,
    decimals: 18,
  } as const;
  const location = SwapBridgeNavigationLocation.TokenView;
  openSwaps(navigate, store.getState(), { location, sourcePage: 'Asset', sourceToken });
  await expectRoute(RouteNames.VORN_SWAP);
});
