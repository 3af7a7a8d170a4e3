import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { createBuyNavigationDetails } from '~/components/UI/Ramp';
import { RAMP_ORDER_SCREENS } from '~/components/UI/RampOrders/routes';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { phoneBrowser } from '~/platform/phone-browser';
import { expectRoute } from '~/test/currentRoute';
import { button } from '~/test/gestures';
import { renderFeature } from '~/test/renderFeature';
import { selectNewAccount } from '~/test/selectNewAccount';
import { worldUrl } from '~/test/worldUrl';
import { RAMP_AGGREGATOR_SCREENS, RAMP_AGGREGATOR_SHEETS } from './routes';
import { AggregatorAmountSelectorsIDs as ids } from './testIds';

const control = controlWorld(worldUrl);

afterEach(() => vi.restoreAllMocks());

async function start(): Promise<void> {
  await renderFeature(
    { screens: { ...RAMP_AGGREGATOR_SCREENS, ...RAMP_ORDER_SCREENS }, sheets: RAMP_AGGREGATOR_SHEETS },
    testWallets.new,
  );
  await EngineHolder.context.RampsController.init();
  const [screen, params] = createBuyNavigationDetails({ amount: '100' });
  NavigationHolder.navigation?.navigate(screen, params as object);
}

it("buys from a provider whose page opens in the phone's browser", async () => {
  await start();
  await expect.element(button('Get quotes')).toBeEnabled();
  await button('Get quotes').click();
  await button('Explore more options').click();
  // A provider without a price is offered too.
  await page.getByText('Palpurse').click();
  await expect.element(button('Continue with Palpurse')).toBeEnabled();
  await page.getByText('Tollgate').click();

  const visit = vi.spyOn(phoneBrowser, 'openUntilReturn').mockResolvedValueOnce({ type: 'closed' });
  await button('Continue with Tollgate').click();
  await expect.poll(() => visit.mock.calls.length).toBe(1);
  // After closing the page without paying, the user finds the quotes unchanged.
  await expect.element(button('Continue with Tollgate')).toBeEnabled();

  // The purchase goes to the account for which it was quoted, and the order is listed there.
  await selectNewAccount();
  visit.mockImplementationOnce(async (url, returnUrl) => {
    const code = new URL(url).pathname.split('/').at(-1)!;
    await control.run('aggregator', 'pay', { code });
    return { type: 'returned', url: `${returnUrl}?orderId=${code}` };
  });
  await button('Continue with Tollgate').click();
  await expectRoute(RouteNames.RAMP.ORDER_DETAILS);
  expect(ReduxService.store.getState().fiatOrders.orders).toMatchObject([
    { amount: 100, orderType: 'BUY', account: testWallets.new.addresses[0] },
  ]);
});

it('uses the region of the whole wallet', async () => {
  await start();
  await expect.element(page.getByTestId(ids.REGION)).toHaveTextContent('New York');
  await page.getByTestId(ids.REGION).click();
  await expect.element(page.getByText('Germany')).toBeVisible();
  // Nothing is offered there, so it could not be chosen.
  await expect.element(page.getByText('Antarctica')).not.toBeInTheDocument();
  await page.getByText('Germany').click();
  await expect.element(page.getByTestId(ids.FIAT_CURRENCY)).toHaveTextContent('EUR');
  expect(EngineHolder.context.RampsController.state.userRegion?.regionCode).toBe('de');
});
