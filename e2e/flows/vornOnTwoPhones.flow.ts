/*
 * One long flow runs two phones with the same wallet side by side against one world and one chain.
 * It goes through an order, redemptions, a claim of points, a release and a purchase, and the
 * balances on the chain show how often each was paid. Preparing and pressing are mostly separate
 * onBoth steps, so that the presses come close together. The expected balances run on from step to
 * step, so changing one amount shifts those after it.
 */
import { connectToChain, controlWorld, testWallets, VORN_CHAIN_ID, vornTokens } from 'local-world';
import type { Locator } from 'playwright-core';
import { erc20Abi, parseEther, parseUnits } from 'viem';
import { expect, it } from 'vitest';
import { VornRegistrationSelectorsIDs } from '~/components/UI/VornRegistration/testIds';
import { ConfirmationSelectorsIDs } from '~/screens/Confirmations/testIds';
import { confirmScreen } from '../drivers/confirm';
import { ecosystemScreen } from '../drivers/ecosystem';
import { loginScreen } from '../drivers/login';
import { vornTradeScreen } from '../drivers/vornTrade';
import { setStage } from '../support/openApp';

const wallet = testWallets.funded;
const [ME] = wallet.addresses;
const PATIENT = { timeout: 120_000 };
const MINUTE_MS = 60_000;

it('two phones with one phrase and clocks five minutes apart do all of the programme at once, and pay nothing twice', async () => {
  const { world, openPhone } = await setStage();
  const control = controlWorld(world.url);
  const chain = connectToChain({ worldUrl: world.url, chainId: VORN_CHAIN_ID });
  await chain.setBalance({ address: ME, value: parseEther('1') });
  for (const [name, amount] of [
    ['wld', '1000'],
    ['zelk', '100000'],
    ['usdt', '1000'],
    ['vorn', '500'],
  ] as const) {
    const { address, decimals } = vornTokens[name];
    await chain.mint({ token: address, to: ME, amount: parseUnits(amount, decimals) });
  }
  const holds = async (name: keyof typeof vornTokens) => {
    const { address, decimals } = vornTokens[name];
    const call = { address, abi: erc20Abi, functionName: 'balanceOf', args: [ME] } as const;
    return Number(await chain.readContract(call)) / 10 ** decimals;
  };

  const open = async (clockFastMs: number) => {
    // Locked, because openPhone would otherwise unlock the wallet itself, before this flow's limit
    // is set on the page.
    const page = await openPhone({ wallet, isLocked: true, clockFastMs });
    page.setDefaultTimeout(PATIENT.timeout);
    await loginScreen(page).unlock(wallet.password);
    const [ecosystem, confirm, trade] = [ecosystemScreen(page), confirmScreen(page), vornTradeScreen(page)];
    await ecosystem.open();
    return { page, ecosystem, confirm, trade };
  };
  type Phone = Awaited<ReturnType<typeof open>>;

  const one = await open(0);
  await one.page.getByTestId(VornRegistrationSelectorsIDs.WITHOUT_INVITER_BUTTON).click();
  await one.ecosystem.closeNews();
  await one.ecosystem.orderAmount.fill('500');
  await one.ecosystem.orderButton.click();
  await one.page.getByRole('button', { name: 'Buy in two payments' }).click();
  await one.confirm.waitFor();
  await one.confirm.confirm();
  // This request stays open while the other phone starts and finds the same order waiting for its
  // second payment.
  await one.confirm.waitFor();

  const other = await open(5 * MINUTE_MS);
  await other.page.getByTestId(VornRegistrationSelectorsIDs.WITHOUT_INVITER_BUTTON).click();
  await other.ecosystem.closeNews();
  await other.page.getByRole('button', { name: 'Pay 3,750 ZELK' }).click();
  await other.confirm.waitFor();
  // Promise.all starts both actions before either has ended, and the next statement runs only when
  // both are done.
  const onBoth = <Result>(act: (phone: Phone) => Promise<Result>) => Promise.all([one, other].map(act));
  /** Confirms every request, and closes every failure, until `isOver` returns true. */
  const finish = async ({ page }: Phone, isOver: () => Promise<boolean>) => {
    const buttons = [ConfirmationSelectorsIDs.CONFIRM_BUTTON, ConfirmationSelectorsIDs.FAILURE_CLOSE_BUTTON];
    const end = Date.now() + PATIENT.timeout;
    // The goal is checked before each round, so nothing more is pressed once it is reached. A
    // button that is absent costs 300 ms and its error is dropped; without that limit it would use
    // up the page's whole timeout.
    while (!(await isOver())) {
      if (Date.now() > end) throw new Error(`This did not end: ${await page.locator('body').innerText()}`);
      for (const button of buttons) {
        await page
          .getByTestId(button)
          .click({ timeout: 300 })
          .catch(() => undefined);
      }
    }
  };
  // A request or its failure may still cover the screen, whose hidden texts can be read all the same.
  const shows = async (text: Locator, words: RegExp) =>
    (await text.isVisible()) && words.test(await text.innerText({ timeout: 300 }).catch(() => ''));

  // Both phones ask for the order's last payment.
  await onBoth((phone) => finish(phone, () => shows(phone.ecosystem.next, /Your position is open/)));
  // 140 WLD and 3,750 ZELK went out once. A second last payment would leave 92,500 ZELK.
  expect([await holds('wld'), await holds('zelk')]).toEqual([860, 96_250]);

  // Each phone creates a redemption of its own. One of them may have to be sent again.
  const amountOf = (phone: Phone) => (phone === one ? 75 : 50);
  await onBoth(async (phone) => {
    const { ecosystem, page } = phone;
    await ecosystem.redeem.click();
    await ecosystem.redemptionAmount.fill(String(amountOf(phone)));
    await ecosystem.redemptionButton.click();
    await page.getByRole('button', { name: `Redeem ${amountOf(phone)} VORN` }).click();
  });
  const isPaidOut = ({ ecosystem }: Phone) => shows(ecosystem.redemptionNext, /USDT has arrived/);
  // The check for the end also does work here: it presses Send again when that button is enabled,
  // and the loop then confirms the request.
  await onBoth((phone) =>
    finish(phone, async () => {
      const again = phone.page.getByRole('button', { name: `Send ${amountOf(phone)} VORN` });
      if (await again.isEnabled({ timeout: 300 }).catch(() => false))
        await again.click({ timeout: 300 }).catch(() => undefined);
      return isPaidOut(phone);
    }),
  );
  // 500 - 75 - 50 leaves 375 VORN. The 125 redeemed at 0.50 are 62.50 USDT, and 1% less is 61.875,
  // on top of the first 1000.
  expect([await holds('vorn'), await holds('usdt')]).toEqual([375, 1061.875]);

  // There are points for one claim only.
  await control.run('vorn', 'creditPoints', { wallet: ME, points: '40' });
  // Both phones get as far as the ready button first. If one claimed during this step, the other
  // could already see the lower points.
  await onBoth(async ({ ecosystem, page }) => {
    await page.reload();
    await loginScreen(page).unlock(wallet.password);
    await ecosystem.open();
    await ecosystem.points.click();
    await ecosystem.claimAmount.fill('30');
    await ecosystem.claimButton.click();
    await page.getByRole('button', { name: 'Claim 3 VORN' }).waitFor();
  });
  await onBoth(({ page }) => page.getByRole('button', { name: 'Claim 3 VORN' }).click());
  // Each claim takes 30 of the 40 points, so one succeeds: 375 + 3. The poll stops at the first
  // match, but a second claim paid later would still upset the 978 below.
  await expect.poll(() => holds('vorn'), PATIENT).toBe(378);

  await onBoth(async ({ ecosystem }) => {
    await ecosystem.positions.click();
    await ecosystem.position.click();
    await ecosystem.releaseAmount.fill('600');
  });
  await onBoth(({ ecosystem }) => ecosystem.releaseButton.click());
  // 378 + 600. A second release paid late would show in the last check of the VORN balance.
  await expect.poll(() => holds('vorn'), PATIENT).toBe(978);

  await onBoth(async ({ trade, page }) => {
    await trade.open();
    await trade.type('50');
    await page.getByRole('button', { name: 'Buy 99 VORN' }).waitFor();
  });
  await onBoth(({ trade }) => trade.submit.click());
  // Any message ends the wait, a refusal as much as a success.
  await onBoth((phone) => finish(phone, () => shows(phone.trade.message, /./)));
  const told = await onBoth(({ trade }) => trade.message.innerText());
  const toldCount = told.filter((text) => text === 'You bought 99 VORN.').length;
  // Both phones may have signed the same transaction, which is executed once and reported on both.
  const count = (1061.875 - (await holds('usdt'))) / 50;
  // With 1011.875 USDT left the count is 1, with 961.875 it is 2. These fractions are exact in
  // binary, so the division gives a whole number that toContain can find.
  expect(await holds('vorn')).toBe(978 + 99 * count);
  expect([1, 2], told.join()).toContain(count);
  // Two successes may be told for one transaction, but fewer messages than payments would mean
  // that a purchase went unreported.
  expect(toldCount).toBeGreaterThanOrEqual(count);
});
