import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { generatePrivateKey, privateKeyToAddress } from 'viem/accounts';
import { expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import { addFiatOrder } from '~/actions/fiatOrders';
import { ActivityView } from '~/components/UI/Activity';
import { ACTIVITY_SHEETS, ActivityTab } from '~/components/UI/Activity/routes';
import { CancelSpeedupSelectorsIDs as Replace } from '~/components/UI/Activity/testIds';
import { RAMP_SCREENS } from '~/components/UI/Ramp/routes';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { ACTIVITY_TABLES } from '~/tables/activity';
import { expectRoute } from '~/test/currentRoute';
import { openPayingWallet } from '~/test/openPayingWallet';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { getRampCallbackBaseUrl } from '~/util/ramps';
import { createOrdersListNavDetails, RampsOrderDetailsSelectorsIDs as IDs } from './index';
import { RAMP_ORDER_SCREENS, RAMP_ORDER_SHEETS } from './routes';
import { getOrderRowTestId } from './testIds';

const control = controlWorld(worldUrl);
const [walletAddress] = testWallets.new.addresses;
const { RAMP } = RouteNames;
/** Any unused route works, because this test does not draw the activity tab. */
const ACTIVITY = RouteNames.EARN.ROOT;

it("opens a purchase's details after the provider's page, and lists it once", async () => {
  await renderFeature(
    {
      screens: { ...RAMP_SCREENS, ...RAMP_ORDER_SCREENS, [ACTIVITY]: { getComponent: () => ActivityTab } },
      sheets: RAMP_ORDER_SHEETS,
      tables: { activity: () => ACTIVITY_TABLES },
    },
    testWallets.new,
  );
  const { RampsController } = EngineHolder.context;
  await RampsController.init();
  const { success } = await RampsController.getQuotes({
    assetId: 'eip155:1/slip44:60',
    amount: 100,
    walletAddress,
    paymentMethods: ['/payments/debit-credit-card'],
    providers: ['/providers/paylane'],
  });
  const { orderId } = await RampsController.getBuyWidgetUrl(success[0]!.quote.buyURL!);
  const code = orderId!;
  await control.run('on-ramp', 'pay', { code });
  const callbackUrl = `${getRampCallbackBaseUrl()}?orderId=${code}`;
  const html = `<!doctype html><script>setTimeout(() => { location.href = '${callbackUrl}'; }, 300)</script>`;
  const url = await control.run('sites', 'publish', { site: 'paylane', html });
  const params = { url, orderId: code, providerCode: 'paylane', providerName: 'Paylane', walletAddress };
  NavigationHolder.navigation?.navigate(RAMP.TOKEN_SELECTION, {
    screen: RAMP.TOKEN_SELECTION_ROOT,
    params: { screen: RAMP.CHECKOUT, params },
  } as object);

  await expectRoute(RAMP.RAMPS_ORDER_DETAILS);
  await expect.element(page.getByTestId(IDs.STATUS)).toHaveTextContent('On its way');
  for (const _step of ['delivered', 'mined']) await control.run('on-ramp', 'move', { code });
  await expect.element(page.getByTestId(IDs.STATUS)).toHaveTextContent('Arrived');
  expect(NavigationHolder.navigation?.getCurrentRoute()?.params).toMatchObject({
    orderId: code,
    callbackUrl: undefined,
  });
  await page.getByTestId(IDs.CLOSE_BUTTON).click();
  await expectRoute(RouteNames.WALLET_VIEW);

  NavigationHolder.navigation?.navigate(...createOrdersListNavDetails());
  const row = page.getByTestId(getOrderRowTestId('v2', code));
  await expect.element(row).toHaveTextContent('Completed');
  await row.click();
  await expectRoute(RAMP.RAMPS_ORDER_DETAILS);

  // The incoming transfer on the chain belongs to the same purchase.
  NavigationHolder.navigation?.navigate(ACTIVITY);
  const entries = page.getByTestId(/^transaction-item-/);
  await expect.element(entries.first()).toHaveTextContent('Bought');
  await expect.poll(() => entries.elements().length).toBe(1);
  await entries.first().click();
  await expectRoute(RAMP.RAMPS_ORDER_DETAILS);
});

it('returns to the amount if nothing was paid, below what the user has opened since, and Back then leaves the purchase', async () => {
  await renderFeature({ screens: { ...RAMP_SCREENS, ...RAMP_ORDER_SCREENS } }, testWallets.new);
  const { RampsController } = EngineHolder.context;
  await RampsController.init();
  const { success } = await RampsController.getQuotes({
    assetId: 'eip155:1/slip44:60',
    amount: 100,
    walletAddress,
    paymentMethods: ['/payments/debit-credit-card'],
    providers: ['/providers/paylane'],
  });
  const { orderId: code } = await RampsController.getBuyWidgetUrl(success[0]!.quote.buyURL!);
  const callbackUrl = `${getRampCallbackBaseUrl()}?orderId=${code}`;
  const params = { callbackUrl, providerCode: 'paylane', walletAddress, showCloseButton: true };
  NavigationHolder.navigation?.navigate(RAMP.RAMPS_ORDER_DETAILS, params);
  NavigationHolder.navigation?.navigate(...createOrdersListNavDetails());
  await expect.poll(() => JSON.stringify(NavigationHolder.navigation?.getRootState())).toContain(RAMP.AMOUNT_INPUT);
  await expectRoute(RAMP.ORDERS_LIST);
  NavigationHolder.navigation?.goBack();
  await expectRoute(RAMP.AMOUNT_INPUT);
  NavigationHolder.navigation?.goBack();
  await expectRoute(RouteNames.WALLET_VIEW);
});

it('finds a purchase from before the ramps controller stored them, and hides its amounts in privacy mode', async () => {
  await renderFeature({ screens: RAMP_ORDER_SCREENS, sheets: RAMP_ORDER_SHEETS }, testWallets.new);
  const order = { createdAt: Date.now(), cryptoAmount: '0.5', orderType: 'buy', walletAddress } as const;
  const data = { ...order, providerOrderId: 'old', status: 'COMPLETED', fiatAmount: 100, totalFeesFiat: 1 } as const;
  const stored = { ...order, id: 'old', provider: 'RAMPS_V2', state: 'COMPLETED', data } as const;
  const terms = { amount: 100, fee: 1, currency: 'USD', cryptocurrency: 'ETH', network: '1', account: walletAddress };
  ReduxService.store.dispatch(addFiatOrder({ ...stored, ...terms }));
  NavigationHolder.navigation?.navigate(...createOrdersListNavDetails());
  await page.getByTestId(getOrderRowTestId('legacy', 'old')).click();
  const details = page.getByTestId(IDs.CONTAINER);
  await expect.element(details).toHaveTextContent('0.5');
  await expect.element(details).toHaveTextContent('$100');
  EngineHolder.context.PreferencesController.setPrivacyMode(true);
  await expect.element(details).not.toHaveTextContent(/0\.5|\$100|\$99/);
});

/** Pays for a sale, with an order in this state, and opens Activity. */
async function openSale(state: 'CREATED' | 'CANCELLED') {
  const tables = { activity: () => ACTIVITY_TABLES };
  const { ask, chain, from } = await openPayingWallet({ home: ActivityView, sheets: ACTIVITY_SHEETS, tables });
  const { AccountsController } = EngineHolder.context;
  AccountsController.setSelectedAccount(AccountsController.getAccountByAddress(from)!.id);
  const buyer = privateKeyToAddress(generatePrivateKey());
  const { result } = await ask({ to: buyer, value: '0x1' }, { requireApproval: false });
  const order = { id: 'sale', provider: 'AGGREGATOR', orderType: 'SELL', state, createdAt: Date.now(), data: {} };
  const terms = { amount: 100, fee: 1, currency: 'USD', cryptocurrency: 'ETH', cryptoAmount: '0.5', network: '1' };
  ReduxService.store.dispatch(addFiatOrder({ ...order, ...terms, account: from, sellTxHash: await result } as never));
  return { chain, buyer };
}

it('can speed up the payment of a sale, whose row is that of the order', async () => {
  onTestFinished(async () => {
    await control.setBlocks({ chainId: 1, blocks: 'instant' });
  });
  await control.setBlocks({ chainId: 1, blocks: 'manual' });
  const { chain, buyer } = await openSale('CREATED');
  const row = page.getByRole('button', { name: /^Selling/ });
  await expect.element(row).toBeVisible();
  await expect.element(row).not.toHaveTextContent('Waiting for your crypto');
  await page.getByTestId(Replace.SPEED_UP_BUTTON).click();
  await page.getByTestId(Replace.CONFIRM_BUTTON).click();
  await vi.waitFor(async () => {
    await chain.mine({ blocks: 1 });
    expect(await chain.getBalance({ address: buyer })).toBe(1n);
  }, 20_000);
});

it('lists the payment of a sale that was cancelled after it: the crypto has left', async () => {
  await openSale('CANCELLED');
  await expect.element(page.getByRole('button', { name: /^Cancelled/ })).toBeVisible();
  await expect.element(page.getByRole('button', { name: /^Sent/ })).toBeVisible();
});
