import { USDC_ARBITRUM_MAINNET_ADDRESS } from '@nembra/perps-controller';
import { type Hex, ZERO_ADDRESS } from '@nembra/primitives';
import { TransactionType } from '@nembra/transaction-controller';
import { tokens } from 'local-world/addresses';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { createPublicClient, erc20Abi, formatUnits, http, parseEther, parseUnits } from 'viem';
import { expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import { AmountEntrySelectorsIDs as amount } from '~/components/UI/AmountEntry/testIds';
import { AccessRestrictedProvider } from '~/components/UI/Compliance';
import { PAY_SCREENS } from '~/components/UI/TransactionPay/routes';
import { TransactionPayComponentIDs as ids, PayWithSheetTestIds } from '~/components/UI/TransactionPay/testIds';
import { createActiveABTestAssignment, takeTransactionAbTestAttributionForTransaction } from '~/core/ABTests';
import { Engine } from '~/core/Engine';
import * as hardware from '~/core/HardwareWallets';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { ConfirmationSelectorsIDs } from '~/screens/Confirmations/testIds';
import { CONFIRM_TABLES } from '~/tables/confirm';
import { PAY_TABLES } from '~/tables/pay';
import { addLedgerAccount } from '~/test/addLedgerAccount';
import { connect } from '~/test/connect';
import { mintToken } from '~/test/mintToken';
import { openPayingWallet } from '~/test/openPayingWallet';
import { worldUrl } from '~/test/worldUrl';
import { usePerpsDepositStatus, usePerpsWithdrawStatus } from './index';
import { PERPS_SCREENS } from './routes';
import {
  PerpsTradeButtonsSelectorsIDs as buttons,
  PerpsQuoteExpiredSelectorsIDs as expired,
  PerpsTransactionsSelectorsIDs as history,
  PerpsHomeViewSelectorsIDs as home,
  PerpsOrderSelectorsIDs as order,
} from './testIds';

const { PERPS } = RouteNames;
const control = controlWorld(worldUrl);
const SOON = { timeout: 45_000 };
const setPrice = (price: number) => control.run('hyperliquid', 'setPrice', { coin: 'ETH', price });
const at = (testId: string) => page.getByTestId(testId).last();

function Watch() {
  usePerpsDepositStatus();
  usePerpsWithdrawStatus();
  return null;
}

/** Opens the perps screens with an account that only holds ether on Ethereum. */
async function openTrader(): Promise<Hex> {
  const { from } = await openPayingWallet({
    screens: PERPS_SCREENS,
    rootScreens: PAY_SCREENS,
    provider: AccessRestrictedProvider,
    hosts: <Watch />,
    tables: { confirm: () => CONFIRM_TABLES, pay: () => PAY_TABLES },
  });
  const { AccountsController, AssetsController } = Engine.context;
  const account = AccountsController.getAccountByAddress(from)!;
  await AssetsController.getAssets([account], { chainIds: ['eip155:1'], forceUpdate: true });
  selectAccount(from);
  return from;
}

/** Selects the account with this address, or any other one with `isOther`. */
function selectAccount(address: Hex, isOther = false): void {
  const { AccountsController, AccountTreeController } = Engine.context;
  const { id } = AccountsController.getAccountByAddress(address)!;
  const { wallets } = AccountTreeController.state.accountTree;
  const groups = Object.values(wallets).flatMap((wallet) => Object.values(wallet.groups));
  AccountTreeController.setSelectedAccountGroup(groups.find(({ accounts }) => accounts.includes(id) !== isOther)!.id);
}

it('pays for an order with a token on another network, and places the order once', async () => {
  const from = await openTrader();
  const { PerpsController } = Engine.context;
  await control.run('hyperliquid', 'credit', { wallet: from.toLowerCase() as Hex, dollars: '10' });
  const transactionActiveAbTests = [createActiveABTestAssignment('homePills', 'large')];
  const reported: unknown[] = [];
  Engine.controllerMessenger.subscribe('TransactionController:unapprovedTransactionAdded', () =>
    reported.push(takeTransactionAbTestAttributionForTransaction()),
  );
  const params = { market: { symbol: 'ETH' }, transactionActiveAbTests };
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.MARKET_DETAILS, params });
  await expect.poll(() => PerpsController.state.isEligible, SOON).toBe(true);
  await at(buttons.LONG).click(SOON);
  await expect.element(at(order.MAX), SOON).toHaveTextContent('Up to $29');
  for (const digit of '60') await at(amount.key(digit)).click();
  await at(amount.CONTINUE_BUTTON).click();
  await expect.element(at(order.PLACE_BUTTON), SOON).toHaveTextContent('Add $11 and place the order');
  await at(order.PLACE_BUTTON).click();

  const next = page.getByRole('button', { name: 'Continue' });
  await expect.element(next, SOON).toBeEnabled();
  expect(reported).toEqual([transactionActiveAbTests]);
  await next.click();
  const confirm = page.getByTestId(ConfirmationSelectorsIDs.CONFIRM_BUTTON);
  await expect.element(confirm, SOON).toBeEnabled();
  // At this price the order would not be filled, so the payment warns first.
  await setPrice(2700);
  await expect.element(at(expired.CONTAINER), SOON).toHaveTextContent('ETH is at $2,700 now. You saw $2,500');
  await at(expired.BACK_BUTTON).click();
  await expect.element(confirm).not.toBeInTheDocument();
  // The form's price is updated later than the payment's, and the size follows from it.
  await expect.element(at(order.SIZE), SOON).toHaveTextContent('0.0223 ETH');
  await setPrice(2500);
  await expect.element(at(order.SIZE), SOON).toHaveTextContent('0.024 ETH');
  await at(order.PLACE_BUTTON).click();
  await expect.element(next, SOON).toBeEnabled();
  await next.click();
  await expect.element(confirm, SOON).toBeEnabled();
  onTestFinished(async () => void (await control.setScenario('relay', 'normal')));
  await control.setScenario('relay', 'held');
  await confirm.click();
  // The payment takes its time, and its form is closed.
  const note = at(order.ON_ITS_WAY);
  await expect
    .element(note, SOON)
    .toHaveTextContent(/^\$11.* is on its way. Your order for 0.024 ETH is placed when it arrives.$/);
  await expect.element(at(order.CONTAINER)).not.toBeInTheDocument();
  await at(buttons.LONG).click();
  await expect.element(note, SOON).toHaveTextContent('Your order for 0.024 ETH');
  // The other dollars are for the order that waits.
  await expect.element(at(order.MAX), SOON).toHaveTextContent('Up to $0');
  for (const digit of '60') await at(amount.key(digit)).click();
  await at(amount.CONTINUE_BUTTON).click();
  await expect.element(at(order.PLACE_BUTTON), SOON).toHaveTextContent('Place another');
  // More money can be added meanwhile.
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.HOME });
  await at(home.ADD_FUNDS_BUTTON).click(SOON);
  await expect.element(page.getByText('Add funds to perps'), SOON).toBeVisible();
  await page.getByRole('button', { name: 'Back' }).last().click();
  // If the money arrives while the wallet is locked, the order waits for the unlock.
  const { KeyringController, TransactionController } = Engine.context;
  await KeyringController.setLocked();
  await control.setScenario('relay', 'normal');
  const isPayment = expect.objectContaining({ type: TransactionType.perpsDepositAndOrder, status: 'confirmed' });
  await expect.poll(() => TransactionController.state.transactions, SOON).toContainEqual(isPayment);
  await KeyringController.submitPassword(testWallets.new.password);
  await expect
    .poll(() => PerpsController.state.lastDepositResult, SOON)
    .toMatchObject({ success: true, order: 'placed' });
  expect(await PerpsController.getPositions()).toMatchObject([{ symbol: 'ETH', size: '0.024' }]);
  await expect.element(page.getByText('Paid with $1'), SOON).toBeVisible();
}, 180_000);

it('pays for an order with the token that the user chose, though the perps balance is sufficient', async () => {
  const from = await openTrader();
  const { PerpsController } = Engine.context;
  const user = from.toLowerCase() as Hex;
  await control.run('hyperliquid', 'credit', { wallet: user, dollars: '1000' });
  const params = { market: { symbol: 'ETH' } };
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.MARKET_DETAILS, params });
  await expect.poll(() => PerpsController.state.isEligible, SOON).toBe(true);
  await at(buttons.LONG).click(SOON);
  for (const digit of '60') await at(amount.key(digit)).click();
  await at(amount.CONTINUE_BUTTON).click();
  await expect.element(at(order.PLACE_BUTTON), SOON).toHaveTextContent('Long ETH at 3x');
  await expect.element(at(order.PAY_WITH), SOON).toHaveTextContent('Perps balance$1,000 available');
  await at(order.PAY_WITH).click();
  const { address, decimals } = tokens.dollar;
  await page.getByTestId(PayWithSheetTestIds.token('0x1', address)).click(SOON);
  await expect.element(at(order.PAY_WITH), SOON).toHaveTextContent('LUSD$92.23 available');
  await expect.element(at(order.PLACE_BUTTON)).toHaveTextContent('Add $21 and place the order');
  // The largest order leaves enough of the token for the cost of changing it to dollars.
  await at(order.MAX).click();
  await expect.element(at(order.AMOUNT)).toHaveTextContent('$273');
  await expect.element(at(order.PLACE_BUTTON)).toHaveTextContent('Add $94 and place the order');
  await at(order.PLACE_BUTTON).click();
  await page.getByRole('button', { name: 'Continue' }).click(SOON);
  const confirm = page.getByTestId(ConfirmationSelectorsIDs.CONFIRM_BUTTON);
  await expect.element(confirm, SOON).toBeEnabled();
  await confirm.click();
  await expect
    .poll(() => PerpsController.state.lastDepositResult, SOON)
    .toMatchObject({ success: true, order: 'placed' });

  const ask = async (type: string) => {
    const body = JSON.stringify({ type, user, startTime: 0 });
    return (await fetch(`${worldUrl}/hyperliquid/mainnet/info`, { method: 'POST', body })).json();
  };
  const [, ...deposits] = await ask('userNonFundingLedgerUpdates');
  expect(deposits).toMatchObject([{ delta: { type: 'deposit', usdc: '94.0' } }]);
  const fills = await ask('userFills');
  expect(fills).toMatchObject([{ sz: '0.1092', dir: 'Open Long' }]);
  const [{ fee }] = fills;
  const { balances } = await ask('spotClearinghouseState');
  // The position was bought a little above the market price.
  expect(Number(balances[0].total)).toBeCloseTo(1000 + 94 - fee, 0);
  const left = await connect(1).readContract({ address, abi: erc20Abi, functionName: 'balanceOf', args: [from] });
  expect(Number(formatUnits(left, decimals))).toBeCloseTo(100 - 94, 0);

  // The choice stays until the user changes it.
  await at(buttons.LONG).click(SOON);
  for (const digit of '60') await at(amount.key(digit)).click();
  await at(amount.CONTINUE_BUTTON).click();
  await expect.element(at(order.PAY_WITH), SOON).toHaveTextContent('LUSD');
  await at(order.PAY_WITH).click();
  await at(order.PAY_WITH_BALANCE).click(SOON);
  await expect.element(at(order.PAY_WITH), SOON).toHaveTextContent('Perps balance$1,002.86 available');
  await expect.element(at(order.PLACE_BUTTON)).toHaveTextContent('Long ETH at 3x');
}, 180_000);

it('offers no other token to a hardware account that cannot exchange it', async () => {
  await openTrader();
  const from = await addLedgerAccount(hardware);
  await connect(1).setBalance({ address: from, value: parseEther('1') });
  const { AccountsController, AssetsController, RemoteFeatureFlagController } = Engine.context;
  const account = AccountsController.getAccountByAddress(from)!;
  await AssetsController.getAssets([account], { chainIds: ['eip155:1'], forceUpdate: true });
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.ORDER, params: { asset: 'ETH', amount: '60' } });
  await expect.element(page.getByRole('button', { name: 'Pay with' }), SOON).toBeVisible();
  await control.run('flags', 'override', { flag: 'confirmations_pay_hardware', value: {} });
  await RemoteFeatureFlagController.updateRemoteFeatureFlags();
  await expect.element(page.getByRole('button', { name: 'Pay with' })).not.toBeInTheDocument();
  await expect.element(at(order.PAY_WITH)).toHaveTextContent('Perps balance');
}, 180_000);

it("closes the order's form when it is paid with the bridge's own dollar, and says which part was filled", async () => {
  const from = await openTrader();
  const arbitrum = connect(42161);
  await arbitrum.setBalance({ address: from, value: parseEther('1') });
  await mintToken(arbitrum, { address: USDC_ARBITRUM_MAINNET_ADDRESS, to: from, amount: parseUnits('100', 6) });
  const { AccountsController, AssetsController, PerpsController } = Engine.context;
  const account = AccountsController.getAccountByAddress(from)!;
  await AssetsController.getAssets([account], { chainIds: ['eip155:42161'], forceUpdate: true });
  const params = { market: { symbol: 'ETH' } };
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.MARKET_DETAILS, params });
  await expect.poll(() => PerpsController.state.isEligible, SOON).toBe(true);
  await at(buttons.LONG).click(SOON);
  await expect.element(at(order.MAX), SOON).toHaveTextContent('Up to $0');
  for (const digit of '60') await at(amount.key(digit)).click();
  await at(amount.CONTINUE_BUTTON).click();
  await expect.element(at(order.PLACE_BUTTON), SOON).toBeEnabled();
  await at(order.PLACE_BUTTON).click();
  await at(ids.PAY_WITH_ROW).click(SOON);
  await page.getByTestId(PayWithSheetTestIds.OTHER_TOKENS).click(SOON);
  await page.getByTestId(PayWithSheetTestIds.token('0xa4b1', USDC_ARBITRUM_MAINNET_ADDRESS)).click(SOON);
  await page.getByRole('button', { name: 'Continue' }).click(SOON);
  const confirm = page.getByTestId(ConfirmationSelectorsIDs.CONFIRM_BUTTON);
  await expect.element(confirm, SOON).toBeEnabled();
  onTestFinished(async () => void (await control.run('hyperliquid', 'thinBook', { coin: 'ETH' })));
  await control.run('hyperliquid', 'thinBook', { coin: 'ETH', size: '0.01' });
  await confirm.click();
  await expect.element(at(order.CONTAINER), SOON).not.toBeInTheDocument();
  await expect.element(at(buttons.LONG)).toBeVisible();
  await expect.element(page.getByText('Only 0.01 ETH of 0.024 ETH'), SOON).toBeVisible();
  expect(await PerpsController.getPositions()).toMatchObject([{ symbol: 'ETH', size: '0.01' }]);
});

it.each([
  { name: 'ether', address: ZERO_ADDRESS },
  { name: "the bridge's own dollar", address: undefined },
])(
  'withdraws money as $name, paid only by the exchange',
  async ({ address }) => {
    const from = await openTrader();
    const wallet = from.toLowerCase() as Hex;
    await control.run('hyperliquid', 'fund', { wallet });
    NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.HOME });
    await expect.element(at(home.BALANCE), SOON).toHaveTextContent('Available');
    await at(home.WITHDRAW_BUTTON).click();
    const { PerpsController } = Engine.context;
    const arbitrum = createPublicClient({ transport: http(`${worldUrl}/chains/42161`) });
    const readChain = () =>
      address
        ? arbitrum.getBalance({ address: from })
        : arbitrum.readContract({
            address: USDC_ARBITRUM_MAINNET_ADDRESS,
            abi: erc20Abi,
            functionName: 'balanceOf',
            args: [from],
          });
    const held = await readChain();
    await at(home.WITHDRAW_AS_BUTTON).click(SOON);
    // "Max" also includes money that arrives before the withdrawal is confirmed.
    await page.getByRole('button', { name: 'Max', exact: true }).click(SOON);
    await control.run('hyperliquid', 'credit', { wallet, dollars: '50' });
    const before = Number((await PerpsController.getAccountState()).totalBalance);
    const readAmount = () => Number(at(ids.AMOUNT).element().textContent?.replace(/[$,]/g, ''));
    await expect.poll(readAmount, SOON).toBeCloseTo(before, 0);
    // Selecting another account must not change the amount available for this withdrawal.
    selectAccount(from, true);
    await PerpsController.getAccountState();
    await expect.element(page.getByText(/available$/), SOON).toHaveTextContent('$1,050');
    expect(readAmount()).toBeCloseTo(before, 0);
    await page.getByRole('button', { name: '50%', exact: true }).click(SOON);
    if (address) {
      await at(ids.PAY_WITH_ROW).click();
      await page.getByTestId(PayWithSheetTestIds.OTHER_TOKENS).click(SOON);
      await page.getByTestId(PayWithSheetTestIds.token('0xa4b1', address)).click(SOON);
    }
    await page.getByRole('button', { name: 'Continue' }).click(SOON);
    const confirm = page.getByTestId(ConfirmationSelectorsIDs.CONFIRM_BUTTON);
    await expect.element(confirm, SOON).toBeEnabled();
    await confirm.click();
    await expect.element(page.getByText('Withdrawal sent'), SOON).toBeVisible();
    await expect.poll(readChain, SOON).toBeGreaterThan(held);
    selectAccount(from);
    expect(Number((await PerpsController.getAccountState()).totalBalance)).toBeCloseTo(before / 2, 0);

    NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.TRANSACTIONS });
    await at(`${history.TAB}money`).click(SOON);
    await expect.element(page.getByText(/^Added .* USDC$/).first(), SOON).toBeVisible();
    expect(page.getByText(/^Withdrew .* USDC$/).elements()).toHaveLength(1);
  },
  180_000,
);

it('offers no more as another token than the main DEX holds, which alone pays for it', async () => {
  const wallet = (await openTrader()).toLowerCase() as Hex;
  await control.run('hyperliquid', 'credit', { wallet, dollars: '100' });
  await control.run('hyperliquid', 'credit', { wallet, dollars: '40', dex: 'xyz' });
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.HOME });
  await at(home.WITHDRAW_BUTTON).click(SOON);
  await expect.element(page.getByText('Up to $140'), SOON).toBeVisible();
  await at(home.WITHDRAW_AS_BUTTON).click(SOON);
  await expect.element(page.getByText(/available$/), SOON).toHaveTextContent('$100');
});

it('says that a withdrawal as another token came back, though it was called sent before', async () => {
  const from = await openTrader();
  await control.run('hyperliquid', 'fund', { wallet: from.toLowerCase() as Hex });
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.HOME });
  await at(home.WITHDRAW_BUTTON).click(SOON);
  await at(home.WITHDRAW_AS_BUTTON).click(SOON);
  await page.getByRole('button', { name: '50%', exact: true }).click(SOON);
  await page.getByRole('button', { name: 'Continue' }).click(SOON);
  const confirm = page.getByTestId(ConfirmationSelectorsIDs.CONFIRM_BUTTON);
  await expect.element(confirm, SOON).toBeEnabled();
  onTestFinished(async () => void (await control.setScenario('relay', 'normal')));
  await control.setScenario('relay', 'refunded');
  await confirm.click();
  await expect.element(page.getByText('Withdrawal sent'), SOON).toBeVisible();
  await expect.element(page.getByText('Nothing was withdrawn'), SOON).toBeVisible();
  await expect.element(page.getByText(/was sent back to your account/)).toBeVisible();
});

it('opens deposits and withdrawals for a user who has removed Arbitrum', async () => {
  const from = await openTrader();
  await control.run('hyperliquid', 'fund', { wallet: from.toLowerCase() as Hex });
  const { NetworkController, NetworkEnablementController, PerpsController } = Engine.context;
  NetworkEnablementController.enableNetwork('0x1');
  NetworkController.removeNetwork('0xa4b1');
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.HOME });
  vi.spyOn(PerpsController, 'depositWithConfirmation').mockRejectedValueOnce(new Error('CLIENT_REINITIALIZING'));
  await at(home.ADD_FUNDS_BUTTON).click(SOON);
  await expect.element(page.getByText('Nothing was added to perps'), SOON).toBeVisible();
  await at(home.ADD_FUNDS_BUTTON).click(SOON);
  await expect.element(page.getByText('Add funds to perps'), SOON).toBeVisible();
  await page.getByRole('button', { name: 'Back' }).last().click();

  NetworkController.removeNetwork('0xa4b1');
  await at(home.WITHDRAW_BUTTON).click(SOON);
  await at(home.WITHDRAW_AS_BUTTON).click(SOON);
  await expect.element(page.getByRole('button', { name: '50%', exact: true }), SOON).toBeVisible();
  // The home still shows the network that the user has chosen.
  expect(['0x1', '0xa4b1'].map((id) => NetworkEnablementController.isNetworkEnabled(id as Hex))).toEqual([true, false]);
});
