/*
 * Signs in to a payment card inside the wallet and checks that money matters survive
 * interruptions. One case changes the spending limit while the issuer refuses the report of it,
 * restarts, and later signs out. The other pays for a metal card in two ways and holds the blocks
 * back, so that the pending state can be seen after leaving and after a restart. Both start from
 * the same helper, which creates the cardholder and funds the wallet before the app opens.
 */
import { connectToChain, controlWorld, testWallets } from 'local-world';
import { cardNetworks } from 'local-world/addresses';
import type { Page } from 'playwright-core';
import { parseEther, parseUnits, toHex } from 'viem';
import { expect, it } from 'vitest';
import {
  DaimoPayModalSelectors,
  CardHomeSelectors as ids,
  SpendingLimitSelectors as limit,
  OrderCompletedSelectors,
  ReviewOrderSelectors,
  CardAuthenticationSelectors as signIn,
} from '~/components/UI/Card/testIds';
import { strings } from '~/locales/i18n';
import { confirmScreen } from '../drivers/confirm';
import { homeScreen } from '../drivers/home';
import { linkSheet } from '../drivers/links';
import { loginScreen } from '../drivers/login';
import { menuScreen } from '../drivers/menu';
import { sendAmountScreen } from '../drivers/send';
import { setStage } from '../support/openApp';
import { preparePayment } from '../support/pay';

/**
 * The first token of this network is the one minted and spent below, with six decimals.
 */
const { chainId, tokens } = cardNetworks.base;
const SOON = { timeout: 60_000 };
const wallet = testWallets.funded;
const holder = { email: 'flow@example.com', password: 'a long enough password' };

async function openCard(page: Page) {
  await menuScreen(page).open();
  await menuScreen(page).choose('MANAGE_CARD');
}

/**
 * Leaves the app signed in on the card home, with an approved limit of 10, and returns the
 * controls so that a case can disturb the services afterwards.
 */
async function openOwnCard() {
  const { world, openPhone } = await setStage();
  const control = controlWorld(world.url);
  await control.run('baanx', 'addCardholder', {
    ...holder,
    region: 'international',
    funded: { address: wallet.addresses[0], amount: '100', limit: '10' },
  });
  // The wallet reads balances on other chains only now and then, so the money is there before it starts.
  const base = connectToChain({ worldUrl: world.url, chainId });
  // The native coin pays the network fees of the approval and of the card payment, and the 500
  // tokens minted next cover the price of 199.
  await base.setBalance({ address: wallet.addresses[0], value: parseEther('1') });
  await base.mint({ token: tokens[0].address, to: wallet.addresses[0], amount: parseUnits('500', 6) });
  const page = await openPhone({ wallet });
  page.setDefaultTimeout(SOON.timeout);
  await openCard(page);
  // A wallet with a linked card shows the card's balance from the chain; any other shows the welcome screen.
  const enter = page.getByTestId(ids.SIGN_IN_BUTTON).or(page.getByText(strings('card.welcome.begin')));
  await enter.first().click();
  const has = page.getByText(strings('card.card_onboarding.sign_up.i_already_have_an_account'), { exact: true });
  // isVisible answers at once without waiting. One of the two screens must therefore have appeared
  // first, or the step for an existing account could be skipped too early.
  await has.or(page.getByTestId(signIn.EMAIL_FIELD)).first().waitFor();
  if (await has.isVisible()) await has.click();
  await page.getByTestId(signIn.EMAIL_FIELD).fill(holder.email);
  await page.getByTestId(signIn.PASSWORD_FIELD).fill(holder.password);
  await page.getByTestId(signIn.VERIFY_ACCOUNT_BUTTON).last().click();
  // The limit of 10 set for the cardholder above appears here, which shows that the sign-in has
  // finished and the card data has loaded.
  await page
    .getByTestId(ids.LIMIT_ROW)
    .getByText(strings('card.rows.limit_left', { amount: '10 USDC' }))
    .waitFor();
  return { control, page };
}

it('a limit that was approved when the app was killed holds with the issuer too, and a sign-out leaves nothing', async () => {
  const { control, page } = await openOwnCard();
  // Only the report of an approval to the issuer fails. The approval itself still goes through on
  // the chain, which leaves the two sides in disagreement.
  await control.setScenario('baanx', 'failing', { only: '/post-approval' });
  await page.getByTestId(ids.LIMIT_ROW).click();
  await page.getByTestId(limit.SPENDING_LIMIT_ROW).click();
  await page.getByTestId(limit.LIMIT_INPUT).fill('25.5');
  await page.getByRole('button', { name: strings('card.card_spending_limit.set') }).click();
  await page.getByTestId(limit.CONFIRM_BUTTON).click();
  await confirmScreen(page).confirm();
  // The app tells the user that the new limit has not been reported. Waiting for this also ensures
  // that the approval is done before the reload.
  await page.getByText(strings('card.card_spending_limit.unreported', { amount: '25.5 USDC' })).waitFor();

  // The service has to work again before the restart, because after it the flow just opens the
  // card and expects 25.5 instead of 10, with no retry by hand.
  await control.setScenario('baanx', 'normal');
  await page.reload();
  await loginScreen(page).unlock(wallet.password);
  await openCard(page);
  await page
    .getByTestId(ids.LIMIT_ROW)
    .getByText(strings('card.rows.limit_left', { amount: '25.5 USDC' }))
    .waitFor();

  await page.getByTestId(ids.SIGN_OUT_ROW).click();
  await page.getByRole('button', { name: strings('card.sign_out.confirm'), exact: true }).click();
  // Waits until the sign-out has taken effect, as storage read earlier could still hold the
  // account's data.
  await page.getByTestId(ids.SIGN_OUT_ROW).waitFor({ state: 'detached' });
  const stored = await page.evaluate(() => JSON.stringify(localStorage));
  for (const secret of [holder.email, holder.password]) expect(stored).not.toContain(secret);
});

/**
 * Like its counterpart below, this ends where the confirmation sheet can be confirmed, so the case
 * can treat both ways of paying alike.
 */
async function payByLink(page: Page) {
  await page.frameLocator('iframe:visible').getByText('Pay with this wallet').click();
  await linkSheet(page).follow();
  await sendAmountScreen(page).proceed();
}

async function payCopiedAddress(page: Page) {
  const shown = page.frameLocator('iframe:visible').locator('code');
  // Three clicks select the whole line, and the shortcut copies it with the modifier key of the
  // platform in use.
  await shown.click({ clickCount: 3 });
  await page.keyboard.press('ControlOrMeta+C');
  // Read before the payment window closes, since the element goes away with it.
  const to = await shown.innerText();
  await page.getByTestId(DaimoPayModalSelectors.CLOSE_BUTTON).click();
  await page.getByTestId(DaimoPayModalSelectors.CONTAINER).waitFor({ state: 'detached' });
  // The payment is made from a restarted app as an ordinary transfer, so nothing kept in memory
  // can tie it to the order.
  await page.reload();
  await loginScreen(page).unlock(wallet.password);
  await preparePayment(page, { symbol: 'USDC', chainId: toHex(chainId), amount: '199', to });
}

it.each([
  ['by its link', payByLink],
  ['to its copied address', payCopiedAddress],
])('a metal card is paid once %s, however long that takes and wherever the user has gone', async (_way, pay) => {
  const { control, page } = await openOwnCard();
  // With manual blocks the payment stays pending until the case releases it, so the checks below
  // do not race against its completion.
  await control.setBlocks({ chainId, blocks: 'manual' });
  const openOrder = async () => {
    await page.getByTestId(ids.ORDER_ROW).click();
    await page.getByRole('button', { name: strings('card.order.continue') }).click();
  };
  await openOrder();
  await page.getByTestId(ReviewOrderSelectors.PAY_BUTTON).click();
  await pay(page);
  await confirmScreen(page).confirm();

  // Waits for the notice first, because count does not wait. The missing pay button is what keeps
  // the user from paying twice.
  const expectOnItsWay = async () => {
    await page.getByTestId(ReviewOrderSelectors.PAYMENT_ON_ITS_WAY).waitFor();
    expect(await page.getByTestId(ReviewOrderSelectors.PAY_BUTTON).count()).toBe(0);
  };
  // Comes back to the order first by plain navigation and then, further down, after a reload that
  // clears the app's memory.
  await homeScreen(page).open();
  await openCard(page);
  await openOrder();
  await expectOnItsWay();
  await page.reload();
  await loginScreen(page).unlock(wallet.password);
  await openCard(page);
  await openOrder();
  await expectOnItsWay();
  // Once blocks are instant again, the payment can complete and the open order moves on without
  // another action by the user.
  await control.setBlocks({ chainId, blocks: 'instant' });
  await page.getByTestId(OrderCompletedSelectors.SET_UP_CARD_BUTTON).click();
  await page.getByText(strings('card.types.metal'), { exact: true }).waitFor();
});
