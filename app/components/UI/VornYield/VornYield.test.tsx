import type { Hex } from '@nembra/primitives';
import { controlWorld } from 'local-world/control';
import { type TestWallet, testWallets } from 'local-world/wallets';
import { expect, it, onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { getVornInviterPolicy, getVornPublicConfig, registerVornWallet, signVornMessage } from '~/util/vorn';
import { VORN_YIELD_SCREENS } from './routes';
import { YieldViewTestIds as IDs } from './testIds';
import { YieldView } from './YieldView';

const { run, setScenario } = controlWorld(worldUrl);
const total = page.getByTestId(IDs.TOTAL_EARNINGS);

async function openYield(scenario: string, testWallet: TestWallet = testWallets.new): Promise<void> {
  const [wallet] = testWallet.addresses as [Hex];
  onTestFinished(async () => {
    await setScenario('vorn', 'normal');
  });
  // The chain starts at the first request.
  await getVornPublicConfig({ timeoutMs: 60_000 });
  await setScenario('vorn', scenario);
  await run('vorn', 'recordPurchase', { wallet, usdt: '1000' });
  await run('vorn', 'settleDay', {});
  const screens = { ...VORN_YIELD_SCREENS, [RouteNames.YIELD]: { getComponent: () => YieldView } };
  await renderFeature({ screens }, testWallet);
  await registerVornWallet({ wallet, policy: await getVornInviterPolicy(), signMessage: signVornMessage });
  NavigationHolder.navigation?.navigate(RouteNames.YIELD);
}

it('does not show zero earnings when the back end fails, and hides amounts in privacy mode', async () => {
  await openYield('no-earnings');
  await expect.element(page.getByTestId(IDs.DATA_UNAVAILABLE)).toBeVisible();
  await expect.element(total).toHaveTextContent('--');
  await expect.element(page.getByTestId(IDs.CATEGORY('referral'))).toHaveTextContent('--');
  await expect.element(page.getByTestId(IDs.PROMOTION_COMMUNITY)).toHaveTextContent('--');
  await expect.element(page.getByTestId(IDs.EMPTY_STATE)).not.toBeInTheDocument();

  await setScenario('vorn', 'normal');
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect.element(page.getByTestId(IDs.CATEGORY('onchain_contribution'))).toHaveTextContent(/\d VORN/);
  Engine.context.PreferencesController.setPrivacyMode(true);
  await expect.element(total).not.toHaveTextContent(/\d/);
  await expect.element(page.getByTestId(IDs.BALANCE('VORN'))).not.toHaveTextContent(/\d/);
});

it('lists the entries of points that the programme manages', async () => {
  await openYield('private-points');
  await expect.element(total).toHaveTextContent(/\d USDT$/);
  await page.getByTestId(IDs.CATEGORY('onchain_contribution')).click();
  const entry = page.getByRole('button', { name: 'On-chain reward' }).first();
  await entry.click();
  await expect.element(entry).toHaveTextContent(/Value\d USDT/);
});

it("never shows one account's data under another, however slow the connection is", async () => {
  await openYield('normal', testWallets.manyAccounts);
  await expect.element(total).toHaveTextContent(/\d\s*VORN$/);
  const earned = total.element().textContent ?? '';

  const [, other] = testWallets.manyAccounts.addresses;
  await registerVornWallet({ wallet: other, policy: await getVornInviterPolicy(), signMessage: signVornMessage });
  await setScenario('vorn', 'slow');
  const { AccountTreeController } = Engine.context;
  const groups = Object.values(AccountTreeController.state.accountTree.wallets).flatMap(({ groups: all }) =>
    Object.values(all),
  );
  AccountTreeController.setSelectedAccountGroup(groups[1]?.id ?? expect.fail());
  await expect.element(total).toHaveTextContent('--');
  await setScenario('vorn', 'normal');
  await expect.element(page.getByTestId(IDs.EMPTY_STATE)).toBeVisible();
  expect(total.element().textContent).not.toBe(earned);
});
