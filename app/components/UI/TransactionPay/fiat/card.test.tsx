import { ZERO_ADDRESS } from '@nembra/primitives';
import { TransactionType } from '@nembra/transaction-controller';
import { ARBITRUM_USDC } from '@nembra/transaction-pay-controller';
import { controlWorld } from 'local-world/control';
import { createPublicClient, encodeFunctionData, erc20Abi, type Hex, http } from 'viem';
import { expect, it, onTestFinished } from 'vitest';
import { commands, page } from 'vitest/browser';
import { AmountEntrySelectorsIDs as amount } from '~/components/UI/AmountEntry/testIds';
import { RampsBootstrap } from '~/components/UI/Ramp';
import { mailSignInCode, signInToNativeProvider } from '~/components/UI/Ramp/native/signIn';
import { RAMP_ROOT_SCREENS } from '~/components/UI/Ramp/routes';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { ConfirmationSelectorsIDs } from '~/screens/Confirmations/testIds';
import { CONFIRM_TABLES } from '~/tables/confirm';
import { PAY_TABLES } from '~/tables/pay';
import { expectRoute } from '~/test/currentRoute';
import { openPayingWallet } from '~/test/openPayingWallet';
import { worldUrl } from '~/test/worldUrl';
import { createPayView } from '../index';
import { PAY_SCREENS } from '../routes';
import { TransactionPayComponentIDs as ids, PayWithSheetTestIds } from '../testIds';
import { findLeftCheckout } from './findLeftCheckout';

const PATIENT = { timeout: 60_000 };
const POOL: Hex = '0x00000000000000000000000000000000000b0016';
const control = controlWorld(worldUrl);
const arbitrum = createPublicClient({ transport: http(`${worldUrl}/chains/42161`) });
const readPool = () =>
  arbitrum.readContract({ address: ARBITRUM_USDC.address, abi: erc20Abi, functionName: 'balanceOf', args: [POOL] });
const view = createPayView({ title: 'pay.pay_with', getToken: () => ({ ...ARBITRUM_USDC, chainId: '0xa4b1' }) });
const confirm = page.getByTestId(ConfirmationSelectorsIDs.CONFIRM_BUTTON);

const { moneyAccountDeposit, perpsDeposit, predictDeposit } = TransactionType;
const DEPOSITS = [moneyAccountDeposit, perpsDeposit, predictDeposit];

const openWallet = () =>
  openPayingWallet({
    rootScreens: { ...PAY_SCREENS, ...RAMP_ROOT_SCREENS },
    hosts: <RampsBootstrap />,
    tables: {
      confirm: () => ({
        ...CONFIRM_TABLES,
        views: { ...CONFIRM_TABLES.views, ...Object.fromEntries(DEPOSITS.map((type) => [type, () => view])) },
      }),
      pay: () => PAY_TABLES,
    },
  });

/** Requests a deposit of dollars on Arbitrum, whose amount is not typed yet. */
function askForDeposit(wallet: Awaited<ReturnType<typeof openWallet>>, type: TransactionType = moneyAccountDeposit) {
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [POOL, 0n] });
  const networkClientId = Engine.context.NetworkController.findNetworkClientIdByChainId('0xa4b1');
  return wallet.ask({ to: ARBITRUM_USDC.address, data }, { type, networkClientId });
}

/**
 * Notes whether a page loads in a frame from now on, and returns a function that waits for it. The frame has another
 * origin, so nothing else can be observed.
 */
function watchForPage(): () => Promise<void> {
  let isLoaded = false;
  const note = ({ target }: Event) => {
    isLoaded ||= target instanceof HTMLIFrameElement && target.src !== '';
  };
  document.addEventListener('load', note, true);
  onTestFinished(() => document.removeEventListener('load', note, true));
  return () => expect.poll(() => isLoaded, PATIENT).toBe(true);
}

/** Opens the provider's page on which a card pays for a deposit of 50 dollars. */
async function openCheckout({ isNative = false } = {}) {
  onTestFinished(async () => {
    await control.run('flags', 'forgetOverrides', {});
    await control.run('on-ramp', 'failProvider', { provider: 'transak-native', isFailing: false });
  });
  await control.run('flags', 'override', { flag: 'moneyHeadlessAllProviders', value: !isNative });
  await control.run('on-ramp', 'failProvider', { provider: 'transak-native', isFailing: !isNative });
  const wallet = await openWallet();
  const { AccountsController, AssetsController } = Engine.context;
  const account = AccountsController.getAccountByAddress(wallet.from)!;
  // Reads the balance now; a new account's would otherwise be read at the next poll.
  await AssetsController.getAssets([account], { chainIds: ['eip155:1'], forceUpdate: true });
  if (isNative) {
    const email = 'card@example.com';
    await mailSignInCode(email);
    await signInToNativeProvider((await control.run('transak', 'readCode', { email })) as string);
    await control.run('transak', 'decideIdentity', { email, isApproved: true });
  }
  return { wallet, ...(await buyByCard(wallet)) };
}

/** Requests a deposit, and presses the button that buys 50 dollars for it by card. */
async function pressToBuy(wallet: Awaited<ReturnType<typeof openWallet>>, type?: TransactionType) {
  const { RampsController, TransactionController, TransactionPayController } = Engine.context;
  const { transactionMeta, result } = await askForDeposit(wallet, type);
  result.catch(() => undefined);
  await expect.poll(() => RampsController.state.paymentMethods.data.length, PATIENT).toBeGreaterThan(0);
  // If the account has coins, a card is not selected automatically.
  await expect.element(page.getByTestId(ids.PAY_WITH_ROW), PATIENT).toHaveTextContent('ETH on Ethereum');
  await page.getByTestId(ids.PAY_WITH_ROW).click();
  await page.getByText('Debit or credit card').click();
  await expect.element(page.getByTestId(ids.PAY_WITH_ROW), PATIENT).toHaveTextContent('Debit or credit card');
  for (const key of '50') await page.getByRole('button', { name: key, exact: true }).click();
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect.element(confirm, PATIENT).toBeEnabled();
  await confirm.click();
  const { id } = transactionMeta;
  return {
    readPayment: () => TransactionPayController.state.transactionData[id]?.fiatPayment,
    readRecord: () => TransactionController.state.transactions.find((one) => one.id === id),
  };
}

async function buyByCard(wallet: Awaited<ReturnType<typeof openWallet>>) {
  const waitForPage = watchForPage();
  const purchase = await pressToBuy(wallet);
  await expectRoute(RouteNames.RAMP.CHECKOUT);
  await waitForPage();
  return purchase;
}

it("selects no card until the account's balance is known", async () => {
  onTestFinished(async () => {
    await control.run('flags', 'forgetOverrides', {});
    await control.setScenario('prices', 'normal');
  });
  await control.run('flags', 'override', { flag: 'moneyHeadlessAllProviders', value: true });
  await control.setScenario('prices', 'failing');
  const wallet = await openWallet();
  const { RampsController, TransactionPayController } = Engine.context;
  await expect.poll(() => RampsController.state.paymentMethods.data.length, PATIENT).toBeGreaterThan(0);
  const { transactionMeta, result } = await askForDeposit(wallet);
  result.catch(() => undefined);
  for (const key of '50') await page.getByRole('button', { name: key, exact: true }).click();
  await expect.element(page.getByTestId(amount.CONTINUE_BUTTON), PATIENT).toHaveTextContent('Choose how to pay');
  expect(TransactionPayController.state.transactionData[transactionMeta.id]?.fiatPayment).toEqual({});
});

it.each([{ isNative: false }, { isNative: true }])(
  'a card pays, and what it buys ends as the deposit: %o',
  async (provider) => {
    const before = await readPool();
    const { readRecord } = await openCheckout(provider);
    await commands.pressInFrame();

    await expect.poll(() => readRecord()?.status, PATIENT).toBe('signed');
    const code = readRecord()!.nembraPay!.fiat!.orderId!;
    for (const _step of ['delivered', 'mined']) await control.run('on-ramp', 'move', { code });
    await expect.poll(readPool, PATIENT).toBeGreaterThanOrEqual(before + 50_000_000n);
    // The next purchase must not ask about this one.
    const walletAddress = readRecord()!.txParams.from;
    expect(await findLeftCheckout({ transactionId: 'the next', walletAddress })).toBeUndefined();
  },
  240_000,
);

it("asks before paying again after leaving a provider's page, and continues by itself once any of the pages is paid", async () => {
  const { readPayment, readRecord } = await openCheckout();
  const code = readPayment()!.checkouts![0]!.orderId!;
  NavigationHolder.navigation?.goBack();
  await expect.element(confirm, PATIENT).toBeEnabled();
  await confirm.click();
  await page.getByRole('button', { name: "I haven't paid" }).click();
  await expect.poll(() => readPayment()?.checkouts?.length, PATIENT).toBe(2);
  NavigationHolder.navigation?.goBack();

  // The question about the card payment comes first, even if another token would pay now.
  await page.getByTestId(ids.PAY_WITH_ROW).click();
  await page.getByTestId(PayWithSheetTestIds.token('0x1', ZERO_ADDRESS)).click();
  await expect.element(page.getByTestId(ids.PAY_WITH_ROW), PATIENT).toHaveTextContent('ETH on Ethereum');
  await expect.element(confirm, PATIENT).toBeEnabled();
  await confirm.click();
  await page.getByRole('button', { name: 'Not now' }).click();
  expect(readRecord()?.status).toBe('unapproved');
  await page.getByTestId(ids.PAY_WITH_ROW).click();
  await page.getByText('Debit or credit card').click();

  // The first page may be paid although another one was opened since.
  await control.run('on-ramp', 'pay', { code });
  await expect.poll(() => readRecord()?.nembraPay?.fiat?.orderId, PATIENT).toBe(code);
  await expect.poll(() => readRecord()?.status, PATIENT).toBe('signed');
  const orders = (await control.run('on-ramp', 'listOrders', {})) as { status: string; wallet: string }[];
  expect(
    orders.filter(({ wallet }) => wallet.toLowerCase() === readRecord()!.txParams.from.toLowerCase()),
  ).toHaveLength(2);
}, 240_000);

it("asks about a provider's page before the next deposit anywhere, and not again after the answer", async () => {
  const { wallet, readRecord } = await openCheckout();
  const giveUp = async (id: string) => {
    await expect.element(confirm, PATIENT).toBeEnabled();
    Engine.context.ApprovalController.rejectRequest(id, new Error('Given up'));
    await expect.poll(() => confirm.elements().length, PATIENT).toBe(0);
  };
  NavigationHolder.navigation?.goBack();
  await giveUp(readRecord()!.id);
  const trade = await pressToBuy(wallet, perpsDeposit);
  await page.getByRole('button', { name: 'Not now' }).click();
  expect(trade.readPayment()?.checkouts).toBeUndefined();
  await giveUp(trade.readRecord()!.id);
  const bet = await pressToBuy(wallet, predictDeposit);
  await page.getByRole('button', { name: "I haven't paid" }).click();
  await expect.poll(() => bet.readPayment()?.checkouts?.length, PATIENT).toBe(1);
  const { leftCheckouts } = Engine.context.TransactionPayController.state;
  expect(leftCheckouts.map(({ isUnpaid }) => isUnpaid)).toEqual([true, undefined]);
}, 240_000);
