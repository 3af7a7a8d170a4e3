import { ZERO_ADDRESS } from '@nembra/primitives';
import { moneyContracts } from 'local-world/addresses';
import { controlWorld } from 'local-world/control';
import type { Hex } from 'viem';
import { expect, it, onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { PAY_SCREENS } from '~/components/UI/TransactionPay/routes';
import { TransactionPayComponentIDs as pay } from '~/components/UI/TransactionPay/testIds';
import { KUSD_TOKEN_ADDRESS } from '~/constants/kusd';
import { MONEY_ACCOUNT_CHAIN_ID } from '~/constants/money';
import { Engine } from '~/core/Engine';
import { reactQueryService } from '~/core/ReactQueryService';
import { RouteNames } from '~/navigation/routes';
import { ConfirmationSelectorsIDs } from '~/screens/Confirmations/testIds';
import { selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import { CONFIRM_TABLES } from '~/tables/confirm';
import { PAY_TABLES } from '~/tables/pay';
import { expectRoute } from '~/test/currentRoute';
import { openPayingWallet } from '~/test/openPayingWallet';
import { worldUrl } from '~/test/worldUrl';
import { MoneyAccountBalanceServiceQueryKeys } from '~/util/money';
import { isRouteOpen } from '~/util/navigation/isRouteOpen';
import { initiateDeposit, initiateWithdrawal } from './flows';
import { MoneyTransactionMonitor } from './index';

const SOON = { timeout: 45_000 };
const MONAD = 143;
const control = controlWorld(worldUrl);
const confirm = page.getByTestId(ConfirmationSelectorsIDs.CONFIRM_BUTTON);
const goOn = page.getByRole('button', { name: 'Continue' });

const Greeting = () => null;

it('takes a first deposit from another network, congratulates once, withdraws all of it with its earnings, and takes it back', async () => {
  const { app, connect, from, readTokenBalance } = await openPayingWallet({
    screens: { [RouteNames.MONEY.FIRST_TIME_DEPOSIT]: { getComponent: () => Greeting } },
    rootScreens: PAY_SCREENS,
    hosts: <MoneyTransactionMonitor />,
    tables: { confirm: () => CONFIRM_TABLES, pay: () => PAY_TABLES },
  });
  const readWarnings = watchForText(/This will probably fail/);
  const monad = connect(MONAD);
  const { AccountsController, AssetsController, RemoteFeatureFlagController } = Engine.context;
  await RemoteFeatureFlagController.updateRemoteFeatureFlags();
  Engine.setSelectedAddress(from);
  const account = AccountsController.getAccountByAddress(from)!;
  await AssetsController.getAssets([account], { chainIds: ['eip155:1'], forceUpdate: true });
  const readMoneyAccount = () => selectPrimaryMoneyAccount(app.store.getState())?.address;
  await expect.poll(readMoneyAccount, SOON).toBeDefined();
  const readShares = () => readTokenBalance(moneyContracts.vault, readMoneyAccount()!, monad);

  // A deposit of the whole balance needs no typed amount.
  void initiateDeposit({ intent: 'addKusd', preferredPaymentToken: { address: ZERO_ADDRESS, chainId: '0x1' } });
  await expect.element(page.getByTestId(pay.AMOUNT), SOON).toHaveTextContent(/[1-9]/);
  for (const id of Object.keys(Engine.context.ApprovalController.state.pendingApprovals)) {
    Engine.rejectPendingApproval(id);
  }
  // While the previous screen is still closing, the next request would be ignored as a double tap.
  const { REDESIGNED_CONFIRMATIONS } = RouteNames.FULL_SCREEN_CONFIRMATIONS;
  await expect.poll(() => isRouteOpen(REDESIGNED_CONFIRMATIONS)).toBe(false);

  // Another token pays if the user does not hold the one whose page the deposit was started from.
  await initiateDeposit({ preferredPaymentToken: { address: `0x${'5'.repeat(40)}`, chainId: '0x1' } });
  await expect.element(page.getByTestId(pay.PAY_WITH_ROW), SOON).toHaveTextContent('on Ethereum');
  for (const key of '50') await page.getByRole('button', { name: key, exact: true }).click();
  await goOn.click();
  await expect.element(confirm, SOON).toBeEnabled();
  await confirm.dblClick();
  // Check each toast first, because it disappears after a moment.
  await expect.element(page.getByText('$50.00 added to your money'), SOON).toBeInTheDocument();
  await expectRoute(RouteNames.MONEY.FIRST_TIME_DEPOSIT);
  // The price of a share depends on how far other tests have advanced the simulated clock.
  const shares = Number(await readShares());
  expect(shares).toBeLessThanOrEqual(50e6 / 1.034);
  expect(shares).toBeGreaterThan(45e6);

  await control.run('money-account', 'changeRate', { percent: 2 });
  const readKusd = async (owner: Hex) => Number(await readTokenBalance(KUSD_TOKEN_ADDRESS, owner, monad)) / 1e6;
  const withdraw = async (keys: string[], recipient?: Hex) => {
    void initiateWithdrawal({ recipient });
    for (const key of keys) await page.getByRole('button', { name: key, exact: true }).click(SOON);
    await goOn.click();
    await expect.element(confirm, SOON).toBeEnabled();
    await confirm.click();
  };
  const friend = `0x${crypto.randomUUID().replaceAll('-', '')}00000000` as const;
  await withdraw(['1', '0'], friend);
  await expect.element(page.getByText('$10.00 taken out'), SOON).toBeInTheDocument();
  await expect.poll(() => readKusd(friend), SOON).toBe(10);

  // To arrive as another coin, the money first leaves by a transaction of its own, which is not the end. The account
  // sends it, because it has coins for the fee.
  await monad.setBalance({ address: from, value: 10n ** 18n });
  const readNameless = watchForText(/(^|\D) taken out/);
  await Engine.context.MoneyAccountUpgradeController.upgrade(readMoneyAccount()!);
  void initiateWithdrawal();
  await page.getByTestId(pay.PAY_WITH_ROW).click(SOON);
  await page.getByText('ETH · Ethereum').click();
  await page.getByRole('button', { name: '5', exact: true }).click(SOON);
  await goOn.click();
  await expect.element(confirm, SOON).toBeEnabled();
  await confirm.click();
  await expect.element(page.getByText('$5.00 taken out'), SOON).toBeInTheDocument();
  expect(readNameless(), 'messages without an amount').toBe(0);

  // "Max" uses the last balance that was read, which may still be the previous one.
  const queryKey = [MoneyAccountBalanceServiceQueryKeys.FETCH_BALANCE_WITH_FALLBACK, readMoneyAccount()];
  const readKnown = () => reactQueryService.queryClient.getQueryData<{ totalBalance?: string }>(queryKey)?.totalBalance;
  await expect.poll(() => Number(readKnown()), SOON).not.toBeGreaterThan(40e6);
  await withdraw(['Max']);
  await expect.poll(() => readKusd(from), SOON).toBeGreaterThan(35.98);
  expect(Number(await readShares())).toBeLessThan(10_000);

  // All of it goes back, though the account has no coins for the fee.
  await monad.setBalance({ address: from, value: 0n });
  void initiateDeposit({ preferredPaymentToken: { address: KUSD_TOKEN_ADDRESS, chainId: MONEY_ACCOUNT_CHAIN_ID } });
  await expect.element(page.getByTestId(pay.PAY_WITH_ROW), SOON).toHaveTextContent(/kUSD on .*\$3[5-9]/);
  await page.getByRole('button', { name: 'Max', exact: true }).click();
  await goOn.click();
  await expect.element(confirm, SOON).toBeEnabled();
  await confirm.click();
  await expect.poll(() => readKusd(from), SOON).toBe(0);
  await expect.poll(async () => Number(await readShares()), SOON).toBeGreaterThan(30e6);
  expect(readWarnings(), 'warnings while the amount was still being entered').toBe(0);
}, 150_000);

/** Counts how often the page changed while it showed a text, however briefly. */
function watchForText(text: RegExp): () => number {
  let count = 0;
  const observer = new MutationObserver(() => {
    if (text.test(document.body.textContent ?? '')) count += 1;
  });
  observer.observe(document.body, { childList: true, subtree: true, characterData: true });
  onTestFinished(() => observer.disconnect());
  return () => count;
}
