/*
 * Three browser flows cover following traders and buying what they bought. Trades are made in the
 * local back end through control.run, and the phone learns of them by a push or by a link that
 * carries the position's id. Follows are checked in the back end or on another phone, the purchase
 * on the chain, and prices on the screen. Each flow has a world of its own, so the follows and
 * prices of one do not reach another.
 */
import { connectToChain, controlWorld, testWallets } from 'local-world';
import { tokens } from 'local-world/addresses';
import type { Page } from 'playwright-core';
import { erc20Abi } from 'viem';
import { expect, it } from 'vitest';
import { BridgeViewSelectorsIDs } from '~/components/UI/Bridge/testIds';
import { NotificationsViewSelectorsIDs as List } from '~/components/UI/Notifications/testIds';
import { QuickBuySelectorsIDs as Buy } from '~/components/UI/QuickBuy/testIds';
import {
  TraderPositionViewSelectorsIDs as Position,
  TraderProfileViewSelectorsIDs as Profile,
} from '~/components/UI/SocialTrading/testIds';
import { TOP_TRADERS_BUY_ACTION_AB_KEY } from '~/core/ABTests/tests/topTradersBuyAction';
import { backupScreens } from '../drivers/backup';
import { homeScreen } from '../drivers/home';
import { linkSheet } from '../drivers/links';
import { loginScreen } from '../drivers/login';
import { menuScreen } from '../drivers/menu';
import { perpsScreens } from '../drivers/perps';
import { setStage } from '../support/openApp';
import { openLink } from '../support/phone';
import { arriveHome, createWallet } from '../support/setUpWallet';

const PATIENT = { timeout: 45_000 };

it('notifies of the trade of a followed trader, and buys the same token with a few presses', async () => {
  const { world, openPhone } = await setStage();
  const control = controlWorld(world.url);
  const wallet = testWallets.funded;
  const page = await openPhone({ wallet });
  page.setDefaultTimeout(PATIENT.timeout);
  const menu = menuScreen(page);
  await menu.open();
  await menu.choose('NOTIFICATIONS_BUTTON');
  await page.getByTestId(List.ENABLE_NOTIFICATIONS_BUTTON).click();
  // Going back earlier could leave the screen while notifications are still being turned on, and
  // the push below depends on them.
  await page.getByTestId(List.DISABLED_NOTIFICATIONS_CONTAINER).waitFor({ state: 'detached' });
  await page.goBack();
  // The second step back must start from the menu, so the first one has to finish.
  await menu.waitFor();
  await page.goBack();

  await homeScreen(page).press('TRADERS_BUTTON');
  await page.getByText('Skip').click();
  await page
    .getByTestId(/^top-trader-/)
    .first()
    .click();
  await page.getByTestId(Profile.FOLLOW_BUTTON).click();
  // The flow takes whichever trader is listed first, so it learns the id from the back end. The
  // lists of all records are joined, and exactly one entry proves that a single follow was stored.
  const readFollows = async () =>
    ((await control.run('social', 'readFollows', {})) as { following: string[] }[]).flatMap((one) => one.following);
  await expect.poll(readFollows, PATIENT).toHaveLength(1);
  const [trader = ''] = await readFollows();

  // This trade is too small for a notification.
  await control.run('social', 'trade', { trader, asset: 'ether', usd: 20 });
  await control.run('social', 'trade', { trader, asset: 'coin', usd: 5000 });
  const push = page.getByTestId('phone-push').filter({ hasText: 'Bought' });
  await push.filter({ hasText: 'LCOIN' }).waitFor();
  // The small trade was made first, so the count waits for the push of the later one.
  expect(await push.count()).toBe(1);
  await push.click();
  await linkSheet(page).follow();
  await page.getByTestId(Position.BUY_BUTTON).click();

  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  const readBalance = () =>
    chain.readContract({
      address: tokens.coin.address,
      abi: erc20Abi,
      functionName: 'balanceOf',
      args: [wallet.addresses[0]],
    });
  // Has to be read before the purchase. The amount to be received is not fixed here, so any rise
  // of the balance is enough.
  const before = await readBalance();
  await page.getByTestId(Buy.quickAmount(1)).click();
  await page.getByTestId(Buy.CONFIRM).click();
  await expect.poll(async () => (await readBalance()) > before, PATIENT).toBe(true);
});

it("opens the swap screen with the trader's token in the second variant of the A/B test", async () => {
  const { world, openPhone } = await setStage();
  const control = controlWorld(world.url);
  // Set before the phone opens, so that the app starts with this variant.
  await control.run('flags', 'override', { flag: TOP_TRADERS_BUY_ACTION_AB_KEY, value: 'treatment' });
  const positionId = await control.run('social', 'trade', { trader: 'trader-01', asset: 'coin', usd: 5000 });
  const page = await openPhone({ wallet: testWallets.funded });
  page.setDefaultTimeout(PATIENT.timeout);
  await openLink(page, `vornel://social-trader-position?positionId=${positionId}`);
  await linkSheet(page).follow();
  await page.getByTestId(Position.BUY_BUTTON).click();
  await page.getByTestId(BridgeViewSelectorsIDs.DEST_TOKEN).getByText('LCOIN').waitFor();
});

it('follows the same traders on every phone of a phrase, and none with the next wallet', async () => {
  const { world, openPhone } = await setStage();
  const control = controlWorld(world.url);
  const wallet = testWallets.funded;
  const positionId = await control.run('social', 'trade', { trader: 'trader-01', asset: 'ethPerp', usd: 5000 });
  const openPosition = async (page: Page) => {
    await openLink(page, `vornel://social-trader-position?positionId=${positionId}`);
    await linkSheet(page).follow();
  };
  // Leaves the phone on the trader's profile and returns the follow button without pressing it, so
  // callers can press it or just read its state.
  const openTrader = async (page: Page) => {
    page.setDefaultTimeout(PATIENT.timeout);
    await openPosition(page);
    // The exchange's price, which is updated live.
    await page.getByTestId(Position.TOKEN_INFO_ROW).getByText('2,500').waitFor();
    await page.getByTestId(Position.TRADER_NAME_LINK).click();
    return page.getByTestId(Profile.FOLLOW_BUTTON);
  };
  const first = await openPhone({ wallet });
  const follow = await openTrader(first);
  await follow.click();
  await follow.getByText('Following').waitFor();

  const second = await openPhone({ wallet });
  // Nothing is pressed on this phone. It has its own storage, so the state must come from the
  // wallet that both share.
  await (await openTrader(second)).getByText('Following').waitFor();
  await second.reload();
  await loginScreen(second).resetWallet();
  await createWallet(second, { password: 'heron trellis nougat' });
  await backupScreens(second).skip();
  await arriveHome(second);
  // Without exact, Follow would also match Following, and the check would pass for a trader who is
  // still followed.
  await (await openTrader(second)).getByText('Follow', { exact: true }).waitFor();

  await openPosition(first);
  // The position is opened for the second time on this phone, and an earlier copy of the screen
  // may still be in the page but hidden.
  await first.getByTestId(Position.TRADE_BUTTON).filter({ visible: true }).click();
  // No reload follows, so the running app itself has to go from 2,500 to 2,600.
  await control.run('hyperliquid', 'setPrice', { coin: 'ETH', price: 2600 });
  await perpsScreens(first).price.getByText('2,600').waitFor();
});
