import { toCaip25Permission } from '@nembra/caip25';
import { JsonRpcEngine } from '@nembra/json-rpc-engine';
import { type CaipChainId, ZERO_ADDRESS } from '@nembra/primitives';
import { TransactionType } from '@nembra/transaction-controller';
import { ARBITRUM_USDC } from '@nembra/transaction-pay-controller';
import { tokens } from 'local-world/addresses';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { createPublicClient, encodeFunctionData, erc20Abi, formatEther, type Hex, http, parseEther } from 'viem';
import { expect, it, onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import {
  ActivityDetailsSelectorsIDs,
  ActivityListSelectorsIDs,
  TransactionDetailsSelectorIDs,
} from '~/components/UI/Activity/testIds';
import { QXM_ORIGIN } from '~/constants/origins';
import { Engine } from '~/core/Engine';
import * as hardware from '~/core/HardwareWallets';
import { createEip5792Middleware } from '~/core/RPCMethods';
import { AlertModalSelectorsIDs, ConfirmationSelectorsIDs } from '~/screens/Confirmations/testIds';
import { ALL_TABLES } from '~/tables';
import { CONFIRM_TABLES } from '~/tables/confirm';
import { PAY_TABLES } from '~/tables/pay';
import { addLedgerAccount } from '~/test/addLedgerAccount';
import { addPayingAccount } from '~/test/addPayingAccount';
import { connect } from '~/test/connect';
import { openPayingWallet } from '~/test/openPayingWallet';
import { pressAtRenewal, startRenewal } from '~/test/pressAtRenewal';
import { renderSignedInApp } from '~/test/renderApp';
import { worldUrl } from '~/test/worldUrl';
import { gatherTables } from '~/util/tables';
import { createPayView } from './index';
import { PAY_SCREENS } from './routes';
import { TransactionPayComponentIDs as ids, PayWithSheetTestIds } from './testIds';

const POOL: Hex = '0x00000000000000000000000000000000000b0015';
const ON_ARBITRUM = '0xa4b1';
const SITE = 'https://harbor.example';
const ETHER_DOLLARS = 2500;

const control = controlWorld(worldUrl);
const arbitrum = createPublicClient({ transport: http(`${worldUrl}/chains/42161`) });
const readPool = () =>
  arbitrum.readContract({ address: ARBITRUM_USDC.address, abi: erc20Abi, functionName: 'balanceOf', args: [POOL] });

const tables = () => ({
  ...CONFIRM_TABLES,
  views: {
    ...CONFIRM_TABLES.views,
    [TransactionType.predictDeposit]: () => view,
    [TransactionType.moneyAccountDeposit]: () => depositOfOwnToken,
    [TransactionType.moneyAccountWithdraw]: () => withdrawal,
  },
});
const view = createPayView({
  title: 'pay.pay_with',
  getToken: () => ({ ...ARBITRUM_USDC, chainId: ON_ARBITRUM }),
  minimumUsd: 1,
});
const ownToken = { ...tokens.dollar, chainId: '0x1' } as const;
// A feature may have its own name for the token.
const depositOfOwnToken = createPayView({ title: 'pay.pay_with', getToken: () => ({ ...ownToken, symbol: 'USD' }) });
const withdrawal = createPayView({ title: 'pay.receive_as', getToken: () => ownToken, useBalance: () => 80_000_000n });

const EMPTY_TRANSFER = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [POOL, 0n] });
const EMPTY_DEPOSIT = { to: ARBITRUM_USDC.address, data: EMPTY_TRANSFER };
const findNetworkClientId = () => Engine.context.NetworkController.findNetworkClientIdByChainId(ON_ARBITRUM);

/** Opens a wallet that has money only on Ethereum, with a single payment service turned on. */
async function openPayer() {
  onTestFinished(async () => {
    await control.run('flags', 'forgetOverrides', {});
    await control.setScenario('across', 'normal');
  });
  const value = { payStrategies: { across: { enabled: true } }, strategyOrder: ['across'] };
  await control.run('flags', 'override', { flag: 'confirmations_pay', value });
  const wallet = await openPayingWallet({
    rootScreens: PAY_SCREENS,
    tables: { confirm: tables, pay: () => PAY_TABLES },
  });
  await readBalances(wallet.from);
  return wallet;
}

/** Reads the balances now; a new account's would otherwise be read at the next poll. */
async function readBalances(address: string, chainIds: CaipChainId[] = ['eip155:1']): Promise<void> {
  const { AccountsController, AssetsController } = Engine.context;
  const account = AccountsController.getAccountByAddress(address);
  if (!account) throw new Error('The paying account is missing');
  await AssetsController.getAssets([account], { chainIds, forceUpdate: true });
}

/** Requests a deposit of dollars on Arbitrum. */
async function openDeposit() {
  const wallet = await openPayer();
  const options = { type: TransactionType.predictDeposit, networkClientId: findNetworkClientId() };
  const { transactionMeta, result } = await wallet.ask(EMPTY_DEPOSIT, options);
  result.catch(() => undefined);
  await expect.element(page.getByTestId(ids.PAY_WITH_ROW)).toHaveTextContent('ETH on Ethereum');
  return { ...wallet, id: transactionMeta.id };
}

const confirm = page.getByTestId(ConfirmationSelectorsIDs.CONFIRM_BUTTON);
const getPayData = (id: string) => Engine.context.TransactionPayController.state.transactionData[id];
const listRecords = () => Engine.context.TransactionController.state.transactions;

async function enter(amount: string): Promise<void> {
  for (const key of amount) await page.getByRole('button', { name: key, exact: true }).click();
  await page.getByRole('button', { name: 'Continue' }).click();
}

/** Opens the same deposit in the complete app, from an account that no other test uses. */
async function openDepositInApp(): Promise<string> {
  await renderSignedInApp(testWallets.new);
  gatherTables({ ...ALL_TABLES, confirm: tables });
  const { ask, from } = await addPayingAccount();
  Engine.setSelectedAddress(from);
  await readBalances(from);
  const options = { type: TransactionType.predictDeposit, networkClientId: findNetworkClientId(), origin: QXM_ORIGIN };
  const { transactionMeta, result } = await ask(EMPTY_DEPOSIT, options);
  result.catch(() => undefined);
  await expect.element(page.getByTestId(ids.PAY_WITH_ROW)).toHaveTextContent('ETH on Ethereum');
  await enter('50');
  await expect.element(confirm).toBeEnabled();
  return transactionMeta.id;
}

const rows = page
  .getByTestId(ActivityListSelectorsIDs.CONTAINER)
  .getByTestId(/^transaction-item-/)
  .filter({ hasNotText: 'newly created' })
  // Leaves out what the account received on other chains.
  .filter({ hasNotText: 'Received' });

it('pays once, even after several presses, and is one item in the activity', async () => {
  const before = await readPool();
  const id = await openDepositInApp();
  const total = Number(getPayData(id)?.totals?.total.usd);
  await expect.element(page.getByTestId(ids.TOTAL)).toHaveTextContent(`$${total.toFixed(2)}`);
  const payer = Engine.context.AccountsController.getSelectedAccount().address as Hex;
  const readCoins = async () => Number(formatEther(await connect(1).getBalance({ address: payer })));
  const coins = await readCoins();
  await expect.element(page.getByText(/^\w+ delivers the money on the other network/)).toBeVisible();
  await confirm.dblClick();

  await expect.poll(readPool).toBe(before + 50_000_000n);
  await expect.poll(() => listRecords().find((record) => record.id === id)?.status).toBe('confirmed');
  expect(listRecords().filter(({ paysFor }) => paysFor === id)).toHaveLength(1);
  await expect.poll(() => rows.elements().length).toBe(1);
  await expect.element(rows).toHaveTextContent('50 USDC');
  await rows.click();
  const paid = (coins - (await readCoins())) * ETHER_DOLLARS;
  await expect
    .element(page.getByTestId(ActivityDetailsSelectorsIDs.TOTAL_ROW))
    .toHaveTextContent(`$${paid.toFixed(2)}`);
  await expect.element(page.getByTestId(TransactionDetailsSelectorIDs.PAID_WITH_SYMBOL)).toHaveTextContent('ETH');
  await expect
    .element(page.getByTestId(TransactionDetailsSelectorIDs.SUMMARY))
    .toHaveTextContent(/Payment on Ethereum.*Arrival on Arbitrum.*Confirmed/);
});

it('brings in what a site needs and the account lacks, before it asks about the calls', async () => {
  const { from } = await openPayer();
  await connect(42161).setBalance({ address: from, value: parseEther('0.1') });
  Engine.context.PermissionController.grantPermissions({
    subject: { origin: SITE },
    approvedPermissions: toCaip25Permission({
      requiredScopes: {},
      optionalScopes: { 'eip155:42161': { accounts: [`eip155:42161:${from}`] } },
      isMultichainOrigin: false,
      sessionProperties: {},
    }),
  });
  const engine = new JsonRpcEngine();
  engine.push((request, _response, next) => {
    Object.assign(request, { origin: SITE, networkClientId: findNetworkClientId() });
    next();
  }, createEip5792Middleware());
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [POOL, 50_000_000n] });
  const requiredAssets = [{ address: ARBITRUM_USDC.address, amount: '0x2faf080', standard: 'erc20' }];
  const params = [
    {
      version: '2.0.0',
      chainId: ON_ARBITRUM,
      from,
      calls: [{ to: ARBITRUM_USDC.address, data }],
      capabilities: { auxiliaryFunds: { requiredAssets } },
    },
  ];
  const answer = engine.respond({ id: 1, jsonrpc: '2.0', method: 'wallet_sendCalls', params });

  await expect.element(page.getByText('harbor.example')).toBeVisible();
  await expect.element(page.getByTestId(ids.PAY_WITH_ROW)).toHaveTextContent('ETH on Ethereum');
  await expect.element(page.getByText(/^0\.02\d* ETH, arrives as 50 USDC on Arbitrum/)).toBeVisible();
  await expect.element(page.getByTestId(ids.EDIT_AMOUNT)).not.toBeInTheDocument();
  await expect.element(confirm).toBeEnabled();
  await confirm.click();

  await expect.element(page.getByText('You send')).toBeVisible();
  await expect.element(page.getByText('All of your USDC')).toBeVisible();
  await page.getByTestId(ConfirmationSelectorsIDs.CANCEL_BUTTON).click();
  expect(await answer).toMatchObject({ error: { code: 4001 } });
  const args = [from] as const;
  const balance = { address: ARBITRUM_USDC.address, abi: erc20Abi, functionName: 'balanceOf', args } as const;
  expect(await arbitrum.readContract(balance)).toBe(50_000_000n);
});

it('counts a press at the moment when the renewal of the price begins', async () => {
  const { id } = await openDeposit();
  await enter('50');
  await expect.element(confirm).toBeEnabled();
  await pressAtRenewal(id, confirm);
  await expect.poll(() => listRecords().find((record) => record.id === id)?.status).toBe('confirmed');
});

/** Enters an amount in a payment for which the user has already opened a card provider's page, and then left it. */
async function enterAfterCheckout(checkout: { orderId?: string } = {}) {
  onTestFinished(async () => {
    await control.run('prices', 'setPrice', { symbol: 'ETH', dollars: 2500 });
    await control.setScenario('on-ramp', 'normal');
  });
  const { id, from } = await openDeposit();
  const quote = { paymentMethod: '/payments/debit-credit-card', amountIn: 52, amountOut: 0.02 };
  const opened = { providerCode: 'paylane', walletAddress: from, caipAssetId: 'eip155:1/slip44:60', ...checkout };
  const { TransactionPayController } = Engine.context;
  TransactionPayController.updateFiatPayment({
    transactionId: id,
    callback: (payment) => {
      payment.checkouts = [{ ...opened, rampsQuote: { provider: '/providers/paylane', quote } }];
    },
  });
  const left = { ...opened, transactionId: id, providerName: 'Paylane', amountIn: 52, openedAt: Date.now() };
  TransactionPayController.updateLeftCheckouts(() => [left]);
  await enter('50');
  await expect.element(confirm).toBeEnabled();
  return { id, readStatus: () => listRecords().find((record) => record.id === id)?.status };
}

it.each([
  { change: 'fallen', dollars: 2550 },
  { change: 'risen', dollars: 2450 },
])('a press counts if the price has not risen while the user answered a question: it has $change', async (price) => {
  const { id, readStatus } = await enterAfterCheckout();
  await confirm.click();
  const answer = page.getByRole('button', { name: "I haven't paid" });
  await expect.element(answer).toBeVisible();
  // The service takes more or fewer coins for the same dollars.
  await control.run('prices', 'setPrice', { symbol: 'ETH', dollars: price.dollars });
  await startRenewal(id);
  await expect.poll(() => getPayData(id)?.isLoading).toBe(false);
  await answer.click();
  if (price.change === 'risen') {
    await expect.element(page.getByText('The price has changed. Look at it before you pay.')).toBeVisible();
    expect(readStatus()).toBe('unapproved');
    await confirm.click();
  }
  await expect.poll(readStatus).toBe('confirmed');
});

it('forgets a press when the user returns to the amount while the card order is being read', async () => {
  const { readStatus } = await enterAfterCheckout({ orderId: 'left' });
  await control.setScenario('on-ramp', 'slow');
  await confirm.click();
  await page.getByTestId(ids.EDIT_AMOUNT).click();
  await new Promise((resolve) => setTimeout(resolve, 4000));
  await expect.element(page.getByText('Have you paid already?')).not.toBeInTheDocument();
  expect(readStatus()).toBe('unapproved');
});

it('reports that the money was refunded, and not that nothing was sent', async () => {
  onTestFinished(async () => {
    await control.setScenario('relay', 'normal');
  });
  const id = await openDepositInApp();
  await control.setScenario('relay', 'refunded');
  await confirm.click();
  await expect.poll(() => listRecords().find((record) => record.id === id)?.status).toBe('failed');
  // The refund is a separate item.
  await rows.filter({ hasText: '50 USDC' }).first().click();
  await expect.element(page.getByTestId(ActivityDetailsSelectorsIDs.OUTCOME)).toHaveTextContent('The money came back');
  await expect.element(page.getByTestId(ActivityDetailsSelectorsIDs.TOTAL_ROW)).not.toBeInTheDocument();

  // Retrying creates a new payment, which waits for its own confirmation.
  const before = listRecords();
  await page.getByTestId(ActivityDetailsSelectorsIDs.RETRY_BUTTON).click();
  const listNew = () => listRecords().filter((record) => !before.some((known) => known.id === record.id));
  await expect
    .poll(() => listNew().map(({ status, type }) => [status, type]))
    .toEqual([['unapproved', TransactionType.predictDeposit]]);
});

it('reports that the balance was spent meanwhile', async () => {
  const { chain, from } = await openDeposit();
  await page.getByTestId(ids.PAY_WITH_ROW).click();
  await page.getByTestId(PayWithSheetTestIds.token('0x1', ownToken.address)).click();
  await enter('50');
  await expect.element(confirm).toBeEnabled();
  await chain.impersonateAccount({ address: from });
  const gone = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [POOL, 90_000_000n] });
  await chain.sendTransaction({ account: from, chain: null, to: ownToken.address, data: gone });
  await chain.mine({ blocks: 1 });
  await confirm.click();
  await expect
    .element(page.getByTestId(ConfirmationSelectorsIDs.FAILURE))
    .toHaveTextContent("The account no longer had enough of what was to pay. The payment wasn't sent.");
});

it('confirms only the latest amount and token, if they were changed while quotes are slow', async () => {
  const { id } = await openDeposit();
  await control.setScenario('across', 'slow');
  await enter('50');
  await expect.element(confirm).toBeDisabled();
  await page.getByTestId(ids.EDIT_AMOUNT).click();
  await page.getByRole('button', { name: 'Delete', exact: false }).click();
  await enter('');
  await page.getByTestId(ids.PAY_WITH_ROW).click();
  await page.getByTestId(PayWithSheetTestIds.token('0x1', tokens.dollar.address)).click();
  await expect.element(page.getByTestId(ids.PAY_WITH_ROW)).toHaveTextContent('LUSD on Ethereum');
  await expect.element(confirm).toBeDisabled();
  await control.setScenario('across', 'normal');
  await expect.element(confirm).toBeEnabled();
  const [quote] = getPayData(id)?.quotes ?? [];
  expect(quote?.request).toMatchObject({ targetAmountMinimum: '5000000' });
  expect(quote?.sourceAmount.human).toMatch(/^5\.\d/);
  // The network fee is paid in ETH, so the total must not count it as dollars that leave.
  await expect.element(page.getByTestId(ids.TOTAL)).toHaveTextContent(/5\.\d+ LUSD \+ (< )?0\.\d+ ETH$/);
});

it('explains why no service can pay, keeps the amount and sends nothing; a rejection leaves no record', async () => {
  const { id } = await openDeposit();
  await control.setScenario('across', 'down');
  await enter('50');
  await expect
    .element(page.getByTestId(AlertModalSelectorsIDs.BLOCKING_MESSAGE))
    .toHaveTextContent('Nobody can turn ETH into what is needed right now.');
  await expect.element(page.getByTestId(ids.AMOUNT)).toHaveAccessibleName('$50.00');
  await expect.element(confirm).toBeDisabled();

  // Back returns first to the amount, then out of the request.
  const back = page.getByRole('button', { name: 'Back' });
  await back.click();
  await expect.element(page.getByRole('button', { name: 'Continue' })).toBeVisible();
  await back.click();
  await expect.poll(() => listRecords().some((record) => record.id === id)).toBe(false);
  expect(getPayData(id)).toBeUndefined();
});

it('says that a hardware account cannot exchange what it has, where that is switched off', async () => {
  await control.run('flags', 'override', { flag: 'confirmations_pay_hardware', value: {} });
  const { ask, chain } = await openPayer();
  const from = await addLedgerAccount(hardware);
  await chain.setBalance({ address: from, value: parseEther('1') });
  await readBalances(from);
  const request = { ...EMPTY_DEPOSIT, from };
  ask(request, { type: TransactionType.predictDeposit, networkClientId: findNetworkClientId() }).catch(() => undefined);
  await page.getByTestId(ids.PAY_WITH_ROW).click();
  await expect.element(page.getByText('From a hardware wallet')).toBeVisible();
});

it('pays in the required token itself, down to its last unit', async () => {
  const { ask, from, mint, readTokenBalance } = await openPayer();
  await mint(ownToken.address, 458_545n);
  await readBalances(from);
  await ask({ to: ownToken.address, data: EMPTY_TRANSFER }, { type: TransactionType.moneyAccountDeposit });
  await expect.element(page.getByTestId(ids.PAY_WITH_ROW)).toHaveTextContent('LUSD on Ethereum');
  await page.getByRole('button', { name: 'Max' }).click();
  await enter('');
  await expect.element(confirm).toBeEnabled();
  await expect.element(page.getByText('100.458545 LUSD on Ethereum')).toBeVisible();
  await confirm.click();
  await expect.poll(() => readTokenBalance(ownToken.address, from)).toBe(0n);
  await expect.poll(() => listRecords().map(({ status }) => status)).toEqual(['confirmed']);
});

it('leaves enough of the required token for the network fee if the account has no coins', async () => {
  const { ask, chain, from, readTokenBalance } = await openPayer();
  await chain.setBalance({ address: from, value: 0n });
  // The feature flags say which chains support smart accounts.
  await Engine.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
  await readBalances(from);
  await ask({ to: ownToken.address, data: EMPTY_TRANSFER }, { type: TransactionType.moneyAccountDeposit });
  await expect.element(page.getByTestId(ids.PAY_WITH_ROW)).toHaveTextContent('LUSD on Ethereum');
  await expect.poll(() => listRecords()[0]?.selectedGasFeeToken).toBeDefined();
  await page.getByRole('button', { name: 'Max' }).click();
  await enter('');
  await expect.element(confirm).toBeEnabled();
  const fee = Number(listRecords()[0]?.gasFeeTokens?.[0]?.amount) / 1e6;
  const [amount, total] = [ids.AMOUNT, ids.TOTAL].map((id) =>
    Number(/\$([\d.]+)/.exec(page.getByTestId(id).element().textContent ?? '')?.[1]),
  );
  expect(total).toBeCloseTo(amount! + fee, 1);
  await confirm.click();
  await expect.poll(() => readTokenBalance(ownToken.address, from)).toBeLessThan(5_000_000n);
  await expect.poll(() => listRecords()[0]?.status).toBe('confirmed');
});

it.each([0n, 1_000_000_000n])(
  'does not propose the required token while the account has %d wei for its network fee',
  async (value) => {
    const { ask, connect, from, mint } = await openPayer();
    const chain = connect(Number(ON_ARBITRUM));
    await mint(ARBITRUM_USDC.address, 60_000_000n, from, chain);
    await chain.setBalance({ address: from, value });
    await readBalances(from, ['eip155:1', 'eip155:42161']);
    await ask(EMPTY_DEPOSIT, { type: TransactionType.predictDeposit, networkClientId: findNetworkClientId() });
    await expect.element(page.getByTestId(ids.PAY_WITH_ROW)).toHaveTextContent('ETH on Ethereum');
    await page.getByTestId(ids.PAY_WITH_ROW).click();
    await expect.element(page.getByTestId(PayWithSheetTestIds.token(ON_ARBITRUM, ARBITRUM_USDC.address))).toBeVisible();
  },
);

it('applies the maximum only to the selected token, and keeps the token that the user chose', async () => {
  const { id } = await openDeposit();
  const choose = async (address: Hex) => {
    await page.getByTestId(ids.PAY_WITH_ROW).click();
    await page.getByTestId(PayWithSheetTestIds.token('0x1', address)).click();
  };
  await choose(ownToken.address);
  await expect.element(page.getByTestId(ids.PAY_WITH_ROW)).toHaveTextContent('LUSD on Ethereum');
  await page.getByRole('button', { name: 'Max' }).click();
  await enter('');
  await expect.element(confirm).toBeEnabled();
  const all = Number(getPayData(id)?.totals?.total.usd);

  // The account has far more ether than dollars.
  await choose(ZERO_ADDRESS);
  await expect.element(page.getByTestId(ids.PAY_WITH_ROW)).toHaveTextContent('ETH on Ethereum');
  await expect.element(confirm).toBeEnabled();
  expect(Number(getPayData(id)?.totals?.total.usd)).toBeLessThan(all * 1.2);

  await page.getByTestId(ids.EDIT_AMOUNT).click();
  await page.getByRole('button', { name: 'Delete', exact: false }).click();
  for (const key of '000') await page.getByRole('button', { name: key, exact: true }).click();
  await expect.element(page.getByTestId(ids.PAY_WITH_ROW)).toHaveTextContent('ETH on Ethereum');
});

it('converts a withdrawal to another token on another network', async () => {
  const { ask, from } = await openPayer();
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [from, 0n] });
  await ask({ to: ownToken.address, data }, { type: TransactionType.moneyAccountWithdraw });
  await expect.element(page.getByTestId(ids.PAY_WITH_ROW)).toHaveTextContent('Receive asLUSD on Ethereum');
  await page.getByRole('button', { name: '50%' }).click();
  await page.getByTestId(ids.PAY_WITH_ROW).click();
  await page.getByTestId(PayWithSheetTestIds.OTHER_TOKENS).click();
  await page.getByTestId(PayWithSheetTestIds.token(ON_ARBITRUM, ZERO_ADDRESS)).click();
  await enter('');
  await expect.element(confirm).toBeEnabled();
  await expect.element(page.getByTestId(ids.RECEIVED)).toHaveTextContent('in ETH');
  await expect.element(page.getByText('50% of your balance')).toBeVisible();
  await confirm.click();
  await expect.poll(() => arbitrum.getBalance({ address: from })).toBeGreaterThan(0n);
});
