/*
 * Buys a dollar token by card three times and checks the result in the app and, after the first
 * purchase, on the chain. A shared helper walks from the home to the provider's page, which opens
 * in a frame for one provider and as a separate browser page for the other. The payment service is
 * then moved on by hand through the world's controls. In the last purchase the app is gone when
 * the payment is made, so the final balance shows whether it catches up after a restart.
 */
import { connectToChain, controlWorld, testWallets, tokens } from 'local-world';
import type { Page } from 'playwright-core';
import { erc20Abi } from 'viem';
import { expect, it } from 'vitest';
import { BUILD_QUOTE_TEST_IDS as ids } from '~/components/UI/Ramp/testIds';
import { strings } from '~/locales/i18n';
import { homeScreen } from '../drivers/home';
import { loginScreen } from '../drivers/login';
import { setStage } from '../support/openApp';

const SOON = { timeout: 60_000 };
const { dollar } = tokens;
const wallet = testWallets.new;

/** From the home to the provider's page. */
async function buy(page: Page, { sum, from }: { sum: number; from: string }): Promise<void> {
  // An empty wallet offers to add funds, and one with money has a buy action. The helper accepts
  // either, and first() keeps Playwright from rejecting the locator if both match.
  const add = page.getByRole('button', { name: strings('homepage.empty.add_funds') });
  await add
    .or(page.getByRole('button', { name: strings('homepage.actions.buy'), exact: true }))
    .first()
    .click();
  // The test id holds the token address in lower case, so the address has to be converted before
  // it is used.
  await page.getByTestId(`ramps-token-eip155:1/erc20:${dollar.address.toLowerCase()}`).click();
  await page.getByTestId(ids.quickAmount(sum)).click();
  await page.getByTestId(ids.PAYMENT_PILL).click();
  await page.getByText(/Change$/).click();
  await page.getByTestId(`provider-/providers/${from}`).click();
  // Continues only once the chosen provider is named on the build screen. The match ignores case
  // because the given id is in lower case and the displayed name may not be.
  await page.getByText(new RegExp(`^Powered by ${from}$`, 'i')).waitFor();
  await page.getByTestId(ids.CONTINUE_BUTTON).click();
}

/** On the provider's page inside the app. Other frames are the wallet's own. */
const payButton = (page: Page) =>
  page.frameLocator('iframe[src*=".checkout."]').getByRole('button', { name: 'Pay', exact: true });

it('a new wallet buys by card, in the app and in the phone’s browser, and finds what was paid when it was killed', async () => {
  const { world, openPhone } = await setStage();
  const control = controlWorld(world.url);
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  // Returns raw token units. With six decimals, 97.5 tokens read as 97,500,000.
  const holds = () =>
    chain.readContract({
      address: dollar.address,
      abi: erc20Abi,
      functionName: 'balanceOf',
      args: [wallet.addresses[0]],
    });
  const page = await openPhone({ wallet });
  page.setDefaultTimeout(SOON.timeout);
  const home = homeScreen(page);
  /** Delivers the latest order. */
  const deliver = async () => {
    const orders = (await control.run('on-ramp', 'listOrders', {})) as { code: string }[];
    // Relies on the newest order being last in the list. The order must already be paid, then two
    // moves bring it to its end.
    const { code } = orders.at(-1)!;
    await control.run('on-ramp', 'move', { code });
    await control.run('on-ramp', 'move', { code });
  };

  await buy(page, { sum: 100, from: 'paylane' });
  await payButton(page).click();
  await page.getByText('On its way').waitFor();
  await deliver();
  await page.getByText('Bought', { exact: true }).waitFor();
  await page.getByRole('button', { name: 'Close' }).click();
  await home.row('LUSD').getByText('97.5 LUSD').waitFor();
  // An order of 100 brings 97.5 tokens, and the chain has to agree with the figure on the home.
  expect(await holds()).toBe(97_500_000n);

  // Starts listening before the purchase, because the page opens during it and a later listener
  // would miss the event.
  const opened = page.context().waitForEvent('page');
  await buy(page, { sum: 50, from: 'tollgate' });
  await (await opened).getByRole('button', { name: 'Pay', exact: true }).click();
  await page.getByText('On its way').waitFor();
  await deliver();
  await page.getByText('Bought', { exact: true }).waitFor();

  await page.reload();
  await loginScreen(page).unlock(wallet.password);
  await buy(page, { sum: 250, from: 'paylane' });
  // The pay button shows that the order has reached the provider, so the list read next ends with
  // this order.
  await payButton(page).waitFor();
  const orders = (await control.run('on-ramp', 'listOrders', {})) as { code: string }[];
  // Leaves the app while the order is unpaid, so it cannot watch the payment or the delivery that
  // follow.
  await page.goto('about:blank');
  await control.run('on-ramp', 'pay', { code: orders.at(-1)!.code });
  await deliver();
  await page.goBack();
  await loginScreen(page).unlock(wallet.password);
  // The first purchase brought 97.5, so the other two must add 293.25. The 50 order could not
  // account for that alone, so the one paid while the app was away is included.
  await home.row('LUSD').getByText('390.75 LUSD').waitFor();
});
