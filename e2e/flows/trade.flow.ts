/*
 * Two browser flows drive the trade screen and check the results on the chain as well as on the
 * screen. The first buys and redeems through the exchange, then follows the new balance through
 * the token list, Activity and the announcements. The second breaks off a purchase at several
 * points and resumes it. Both start from begin, which sets the scenario and the funds before the
 * phone opens. The expected amounts build on the balances that earlier steps left.
 */
import { connectToChain, controlWorld, fundAccount, testWallets, VORN_CHAIN_ID, vornTokens } from 'local-world';
import type { Page } from 'playwright-core';
import { erc20Abi } from 'viem';
import { expect, it } from 'vitest';
import { getAssetTestId } from '~/components/UI/Tokens/testIds';
import { VornAnnouncementsSelectorsIDs } from '~/components/UI/VornAnnouncements/testIds';
import { VornRegistrationSelectorsIDs } from '~/components/UI/VornRegistration/testIds';
import { strings } from '~/locales/i18n';
import { activityDetailsScreen, activityScreen } from '../drivers/activity';
import { confirmScreen } from '../drivers/confirm';
import { ecosystemScreen } from '../drivers/ecosystem';
import { homeScreen } from '../drivers/home';
import { loginScreen } from '../drivers/login';
import { menuScreen } from '../drivers/menu';
import { vornTradeScreen } from '../drivers/vornTrade';
import { setStage } from '../support/openApp';

const wallet = testWallets.funded;
const [me] = wallet.addresses;
/**
 * The page's default timeout does not reach Vitest's expect.poll, so the same limit goes to both.
 */
const PATIENT = { timeout: 60_000 };

async function begin(scenario = 'normal', colorScheme: 'light' | 'dark' = 'light') {
  const { world, openPhone } = await setStage();
  await controlWorld(world.url).setScenario('vorn', scenario);
  await fundAccount({ worldUrl: world.url, address: me });
  const chain = connectToChain({ worldUrl: world.url, chainId: VORN_CHAIN_ID });
  // Reads the chain and not the app, so a wrong figure on the screen cannot confirm itself. The
  // raw integer is divided by the token's decimals. Number rounds above 2^53, so single units of a
  // large balance can get lost.
  const holds = async (name: 'vorn' | 'usdt') => {
    const { address, decimals } = vornTokens[name];
    const call = { address, abi: erc20Abi, functionName: 'balanceOf', args: [me] } as const;
    return Number(await chain.readContract(call)) / 10 ** decimals;
  };
  const page = await openPhone({ wallet, colorScheme });
  page.setDefaultTimeout(PATIENT.timeout);
  return { world, page, holds, trade: vornTradeScreen(page), confirm: confirmScreen(page) };
}

const register = (page: Page) => page.getByTestId(VornRegistrationSelectorsIDs.WITHOUT_INVITER_BUTTON).click();

it('buys VORN at the exchange and redeems some; home, Activity and the menu follow', async () => {
  const { page, holds, trade, confirm } = await begin('normal', 'dark');
  await trade.open();
  await register(page);
  await trade.type('2000');
  await expect.poll(() => trade.message.innerText(), PATIENT).toBe('This is more USDT than you have.');
  // The comma counts as a decimal sign, so this is 250 USDT. At 0.50 USDT each that is 500 VORN,
  // and 1% less makes 495.
  await trade.type('250,0');
  await page.getByRole('button', { name: 'Buy 495 VORN' }).click();
  await confirm.waitFor();
  await page.getByText('VORN exchange', { exact: true }).waitFor();
  await confirm.confirm();
  await confirm.waitFor();
  await confirm.confirm();
  await expect.poll(() => trade.message.innerText(), PATIENT).toBe('You bought 495 VORN.');
  expect([await holds('usdt'), await holds('vorn')]).toEqual([750, 495]);

  await trade.turn();
  await trade.redemptionAmount.fill('95');
  // The list price leaves out the fee. The amount that really arrives is shown before the signature.
  await trade.redemptionButton.click();
  // 95 VORN at 0.50 are 47.50 USDT, and 1% less is 47.025. The first press only brings up this
  // amount; the second one leads to the signature.
  await trade.screen.getByText('47.025').first().waitFor();
  await trade.redemptionButton.click();
  await confirm.waitFor();
  await confirm.confirm();
  await expect.poll(() => holds('usdt'), PATIENT).toBe(797.025);

  await homeScreen(page).open();
  await homeScreen(page).openAllTokens();
  const held = page.getByTestId(getAssetTestId('VORN')).last();
  // 495 bought less 95 redeemed leaves 400, worth 0.50 dollars each.
  await expect.poll(() => held.innerText(), PATIENT).toMatch(/400 VORN\s+\$200\.00/);
  await page
    .getByRole('button', { name: strings('controls.back'), exact: true })
    .last()
    .click();
  await activityScreen(page).open();
  await activityScreen(page).row('-95 VORN').click();
  const details = activityDetailsScreen(page);
  await details.waitFor('Confirmed');
  // This reads once, without polling, so the wait for Confirmed has to come first.
  expect(await details.canSaveContact()).toBe(false);
  await details.back();

  await ecosystemScreen(page).open();
  await page.getByTestId(VornAnnouncementsSelectorsIDs.SHEET).waitFor();
  await page.getByRole('button', { name: strings('vorn_announcements.next') }).click();
  await page.getByRole('button', { name: strings('vorn_announcements.done') }).click();
  await homeScreen(page).open();
  // No step here closes the announcements again, so this second visit counts on them staying away
  // once they were read.
  await ecosystemScreen(page).open();
  await homeScreen(page).open();
  await menuScreen(page).open();
  await menuScreen(page).choose('ANNOUNCEMENTS');
  await page.getByTestId(VornAnnouncementsSelectorsIDs.SCREEN).getByText('Invite a friend').waitFor();
});

it('without the exchange pays a purchase once, however often the app is closed', async () => {
  const { world, page, holds, trade, confirm } = await begin('no-exchange');
  const reopen = async () => {
    await page.reload();
    await loginScreen(page).unlock(wallet.password);
    await trade.open();
  };
  await trade.open();
  await register(page);
  await trade.type('10');
  await page.getByRole('button', { name: 'Buy 20 VORN' }).click();
  await confirm.waitFor();
  // The request is left unanswered. After the reload the purchase must be offered again at its
  // payment, not started anew.
  await reopen();
  await page.getByRole('button', { name: 'Pay 10 USDT' }).click();
  await confirm.waitFor();
  // The payment is sent, but its report to the back end fails.
  await controlWorld(world.url).setScenario('vorn', 'down', { only: 'payment-tx' });
  await confirm.confirm();
  // The balance proves that the payment is on the chain before the whole back end goes down.
  await expect.poll(() => holds('usdt'), PATIENT).toBe(990);
  await controlWorld(world.url).setScenario('vorn', 'down');
  await reopen();
  await trade.failure.waitFor();
  await controlWorld(world.url).setScenario('vorn', 'no-exchange');
  await trade.failure.getByRole('button').click();
  await expect.poll(() => holds('vorn'), PATIENT).toBe(20);
  await expect.poll(() => trade.message.innerText(), PATIENT).toBe('You bought 20 VORN.');
  // A second payment on resuming would leave 980.
  expect(await holds('usdt')).toBe(990);
});
