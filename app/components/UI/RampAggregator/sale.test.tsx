import type { Quote } from '@nembra/on-ramp-sdk';
import { tokens } from 'local-world/addresses';
import { expect, it, onTestFinished, vi } from 'vitest';
import { commands, page } from 'vitest/browser';
import { goToSell } from '~/components/UI/Ramp';
import { RampSendSelectorsIDs } from '~/components/UI/RampOrders';
import { RAMP_ORDER_SCREENS, RAMP_ORDER_SHEETS } from '~/components/UI/RampOrders/routes';
import { EngineHolder } from '~/core/Engine/holder';
import { refreshFiatOrders, SDK } from '~/core/Ramps';
import { ReduxService } from '~/core/redux/ReduxService';
import { RouteNames } from '~/navigation/routes';
import { ConfirmationSelectorsIDs } from '~/screens/Confirmations/testIds';
import { expectRoute } from '~/test/currentRoute';
import { openPayingWallet } from '~/test/openPayingWallet';
import { type ProviderReturn, takeReturnedOrder } from './checkout/takeReturnedOrder';
import { RAMP_AGGREGATOR_SCREENS, RAMP_AGGREGATOR_SHEETS } from './routes';
import { AggregatorAmountSelectorsIDs } from './testIds';

const FEATURE = {
  screens: { ...RAMP_AGGREGATOR_SCREENS, ...RAMP_ORDER_SCREENS },
  sheets: { ...RAMP_AGGREGATOR_SHEETS, ...RAMP_ORDER_SHEETS },
};

it('sells a token, from the amount to the payout', async () => {
  await page.viewport(360, 640);
  const { from, readTokenBalance } = await openPayingWallet(FEATURE);
  const { AccountsController, PreferencesController, RampsController } = EngineHolder.context;
  AccountsController.setSelectedAccount(AccountsController.getAccountByAddress(from)!.id);
  await RampsController.init();
  await goToSell({ assetId: `eip155:1/erc20:${tokens.dollar.address}`, amount: '12.345678' });
  await expect.element(page.getByText('Get quotes')).toBeVisible();
  await expect.element(page.getByTestId(AggregatorAmountSelectorsIDs.ASSET)).toBeInViewport({ ratio: 1 });
  const balance = page.getByTestId(AggregatorAmountSelectorsIDs.BALANCE);
  await expect.element(balance).toHaveTextContent('100');
  PreferencesController.setPrivacyMode(true);
  await expect.element(balance).not.toHaveTextContent('100');
  await page.getByText('Get quotes').click();
  await expect.element(page.getByRole('button', { name: 'Continue with Cashout' })).toBeEnabled();
  await page.getByRole('button', { name: 'Continue with Cashout' }).click();
  await expectRoute(RouteNames.RAMP.PROVIDER_CHECKOUT);
  await commands.pressInFrame();
  await expectRoute(RouteNames.RAMP.ORDER_DETAILS);
  await page.getByText('Send LUSD').click();
  await page.getByTestId(RampSendSelectorsIDs.CONFIRM).click();
  await expect.element(page.getByTestId(ConfirmationSelectorsIDs.CONFIRM_BUTTON)).toBeEnabled();
  await page.getByTestId(ConfirmationSelectorsIDs.CONFIRM_BUTTON).click();
  await expectRoute(RouteNames.RAMP.ORDER_DETAILS);
  await expect.poll(() => readTokenBalance(tokens.dollar.address, from)).toBe(87_654_322n);
  await vi.waitFor(async () => {
    await refreshFiatOrders();
    // A short timeout, so that the order is requested again if it could not be read this time.
    await expect.element(page.getByText('Sold'), { timeout: 1_000 }).toBeVisible();
  }, 30_000);
});

it('accepts only the requested sale, whatever the return link names', async () => {
  const { from } = await openPayingWallet(FEATURE);
  const cryptoId = `/currencies/crypto/1/${tokens.dollar.address.toLowerCase()}`;
  const callback = 'https://wallet.example/callback';
  const regions = await SDK.regions();
  const agree = async (amount: number) => {
    const [method, fiat] = ['/payments/bank-transfer', '/currencies/fiat/usd'];
    const { quotes } = await regions.getSellQuotes('/regions/us-ny', [method], cryptoId, fiat, amount, from);
    const quote = quotes.find((one): one is Quote => !one.error && one.provider.id === '/providers/cashout');
    const widget = await (await quote!.sell!()).createWidget(callback);
    const code = widget!.orderId!.split('/').at(-1)!;
    // Does what the button on the provider's page does.
    await fetch(widget!.url.replace(/(?=\?|$)/, '/pay'), { method: 'POST', mode: 'no-cors' });
    return { id: widget!.orderId!, callbackUrl: `${callback}?orderId=${code}` };
  };
  const [own, other] = [await agree(10), await agree(20)];
  const checkout = { providerId: '/providers/cashout', isBuy: false, walletAddress: from };
  const take = (back: Partial<ProviderReturn>) => takeReturnedOrder({ ...checkout, ...other, ...back });
  await expect(take({ customOrderId: own.id })).rejects.toThrow();
  await expect(take({ askedSale: { amountIn: 10, cryptoId } })).rejects.toThrow('a different sale');
  expect(ReduxService.store.getState().fiatOrders.orders).toEqual([]);
  expect(await take({ callbackUrl: own.callbackUrl, customOrderId: own.id })).toBe(own.id);
  expect(await take({ askedSale: { amountIn: 20, cryptoId } })).toBe(other.id);

  // The provider has given the sale a new id, and the account is removed from the wallet before the answer arrives.
  const [ownCode, otherCode] = [own, other].map(({ id }) => id.split('/').at(-1)!) as [string, string];
  const send = globalThis.fetch;
  onTestFinished(() => {
    globalThis.fetch = send;
  });
  globalThis.fetch = async (url, init) => {
    if (!String(url).includes(ownCode)) return send(url, init);
    await EngineHolder.context.KeyringController.removeAccount(from);
    return send(String(url).replace(ownCode, otherCode), init);
  };
  await expect(take({ customOrderId: own.id })).rejects.toThrow();
});
