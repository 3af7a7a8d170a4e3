import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { AmountEntrySelectorsIDs as amount } from '~/components/UI/AmountEntry/testIds';
import { AccessRestrictedProvider } from '~/components/UI/Compliance';
import { PAY_SCREENS } from '~/components/UI/TransactionPay/routes';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { ConfirmationSelectorsIDs } from '~/screens/Confirmations/testIds';
import { CONFIRM_TABLES } from '~/tables/confirm';
import { PAY_TABLES } from '~/tables/pay';
import { openPayingWallet } from '~/test/openPayingWallet';
import { usePerpsDepositStatus } from './index';
import { PERPS_SCREENS } from './routes';
import { PerpsTradeButtonsSelectorsIDs as buttons, PerpsOrderSelectorsIDs as order } from './testIds';

const { PERPS } = RouteNames;
const SOON = { timeout: 45_000 };
const at = (testId: string) => page.getByTestId(testId).last();

function Watch() {
  usePerpsDepositStatus();
  return null;
}

it('pays for an order with a coin of another chain, and places it once', async () => {
  const { from } = await openPayingWallet({
    screens: PERPS_SCREENS,
    rootScreens: PAY_SCREENS,
    provider: AccessRestrictedProvider,
    hosts: <Watch />,
    tables: { confirm: () => CONFIRM_TABLES, pay: () => PAY_TABLES },
  });
  const { AccountsController, AccountTreeController, AssetsController, PerpsController } = Engine.context;
  const account = AccountsController.getAccountByAddress(from)!;
  await AssetsController.getAssets([account], { chainIds: ['eip155:1'], forceUpdate: true });
  const { wallets } = AccountTreeController.state.accountTree;
  const groups = Object.values(wallets).flatMap((wallet) => Object.values(wallet.groups));
  AccountTreeController.setSelectedAccountGroup(groups.find(({ accounts }) => accounts.includes(account.id))!.id);
  const params = { market: { symbol: 'ETH' } };
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.MARKET_DETAILS, params });
  await expect.poll(() => PerpsController.state.isEligible, SOON).toBe(true);
  await at(buttons.LONG).click(SOON);
  await expect.element(at(order.MAX), SOON).toHaveTextContent('Up to $0');
  for (const digit of '60') await at(amount.key(digit)).click();
  await at(amount.CONTINUE_BUTTON).click();
  await expect.element(at(order.PLACE_BUTTON), SOON).toHaveTextContent('Add $21 and place the order');
  await at(order.PLACE_BUTTON).click();

  const next = page.getByRole('button', { name: 'Continue' });
  await expect.element(next, SOON).toBeEnabled();
  await next.click();
  const confirm = page.getByTestId(ConfirmationSelectorsIDs.CONFIRM_BUTTON);
  await expect.element(confirm, SOON).toBeEnabled();
  await confirm.click();
  await expect
    .poll(() => PerpsController.state.lastDepositResult, SOON)
    .toMatchObject({ success: true, order: 'placed' });
  expect(await PerpsController.getPositions()).toMatchObject([{ symbol: 'ETH', size: '0.024' }]);
  await expect.element(page.getByText('Paid with $2'), SOON).toBeVisible();
}, 180_000);
