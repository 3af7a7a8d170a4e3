/*
 * Runs complete sales and payments in a browser against a local chain, answering for a Ledger or
 * QR device, and compares the step list on screen with balances and transaction counts on the
 * chain. A test funds a fresh hardware account, opens a trade or payment, then approves or rejects
 * the requests one at a time. With the 'waits' scenario the simulated Ledger holds a request until
 * the test presses; with 'normal' it needs no press. Scenario and block mode live in the shared
 * local world, so they are put back after each test.
 */
import type { Hex } from '@nembra/primitives';
import { stablecoins, swapContracts, tokens } from 'local-world/addresses';
import { controlWorld } from 'local-world/control';
import { encodeFunctionData, erc20Abi, parseEther } from 'viem';
import { generatePrivateKey, privateKeyToAddress } from 'viem/accounts';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import { AmountEntrySelectorsIDs as Amount } from '~/components/UI/AmountEntry/testIds';
import {
  BatchSellFinalReviewModalSelectorsIDs as Final,
  BatchSellReviewSelectorsIDs as Review,
  BatchSellTokenSelectSelectorsIDs as Select,
} from '~/components/UI/BatchSell/testIds';
import { BridgeViewSelectorsIDs as View } from '~/components/UI/Bridge';
import { PostTradeBottomSheetTestIds as PostTrade } from '~/components/UI/Bridge/testIds';
import {
  QrSigningSelectorsIDs as Qr,
  HwQrScannerSelectorsIDs as Scanner,
} from '~/components/UI/HardwareWallet/qr/testIds';
import { createQuickBuyNavDetails, QuickBuyToasts } from '~/components/UI/QuickBuy';
import { QUICK_BUY_SHEETS } from '~/components/UI/QuickBuy/routes';
import { QuickBuySelectorsIDs as QuickBuy } from '~/components/UI/QuickBuy/testIds';
import { Engine } from '~/core/Engine';
import * as hardware from '~/core/HardwareWallets';
import { BRIDGE_NAVIGATORS } from '~/navigation/BridgeNavigator';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { simulatedPhone } from '~/platform/simulated-phone';
import { ConfirmationSelectorsIDs as Confirm, ConfirmationRowComponentIDs as Rows } from '~/screens/Confirmations';
import { addLedgerAccount } from '~/test/addLedgerAccount';
import { addQrAccount } from '~/test/addQrAccount';
import { press } from '~/test/gestures';
import { openPayingWallet } from '~/test/openPayingWallet';
import { holdBeforeCamera, qrDevice } from '~/test/qrDevice';
import { worldUrl } from '~/test/worldUrl';
import { getVigiloClient } from '~/util/transactions';
import { HARDWARE_STEPS_SHEETS } from './routes';
import { HardwareStepsSelectorsIDs as Steps } from './testIds';
import { useHardwareWalletSubmit } from './useHardwareWalletSubmit';

const control = controlWorld(worldUrl);
const { usdt } = stablecoins;

// A test that fails halfway would otherwise leave blocks in manual mode or the device waiting, and
// the next test would hang on its first transaction.
afterEach(async () => {
  simulatedPhone.restoreDefaults();
  await control.setBlocks({ chainId: 1, blocks: 'instant' });
  await control.setScenario('ledger', 'normal');
});

/**
 * Prepares a sale that needs three signatures and opens the bridge view with the token already
 * selected, so a caller only enters the amount. The account comes from a Ledger unless another way
 * to add one is passed. The returned reader is bound to this token and account.
 */
async function openSale(addAccount: () => Promise<Hex> = () => addLedgerAccount(hardware)) {
  const { chain, mint, readTokenBalance } = await openPayingWallet({ screens: BRIDGE_NAVIGATORS });
  const from = await addAccount();
  await chain.setBalance({ address: from, value: parseEther('1') });
  // This is 50 USDT in units of six decimals: selling 20 later must leave 30_000_000n.
  await mint(usdt.address, 50_000_000n, from);
  // An allowance left by an earlier trade. This token requires it to be reset before a new one.
  await chain.impersonateAccount({ address: from });
  // Sent by impersonating the account, so the device is not asked to sign it. The 5 units left for
  // the router are what add the reset step before the approval and the trade.
  const hash = await chain.writeContract({
    account: from,
    chain: null,
    address: usdt.address,
    abi: erc20Abi,
    functionName: 'approve',
    args: [swapContracts.router, 5n],
  });
  // The allowance must be on the chain before the trade view opens, or the sale could be planned
  // without a reset. It also keeps this transaction out of the counts that tests take afterwards.
  await chain.mine({ blocks: 1 });
  await chain.waitForTransactionReceipt({ hash });
  const sourceToken = { ...usdt, chainId: '0x1' as Hex };
  NavigationHolder.navigation?.navigate(RouteNames.BRIDGE.ROOT, {
    screen: RouteNames.BRIDGE.BRIDGE_VIEW,
    params: { sourceToken },
  });
  return { chain, from, readBalance: () => readTokenBalance(usdt.address, from) };
}

const shown = (testID: string) => page.getByTestId(testID);
/**
 * The press returns false while no request waits on the device, so it is repeated for up to 30
 * seconds. A test can therefore call this before the next request has arrived, but not to prove
 * that none will come.
 */
const pressDevice = (approve: boolean) =>
  vi.waitFor(async () => expect(await control.run('ledger', 'press', { approve })).toBe(true), 30_000);

/**
 * The same button first opens the review and then submits, so it is clicked twice. Waiting for it
 * to be enabled in between keeps the second click from being lost.
 */
async function confirmTrade(): Promise<void> {
  await expect.element(shown(View.CONFIRM_BUTTON)).toHaveTextContent('Review');
  await shown(View.CONFIRM_BUTTON).click();
  await expect.element(shown(View.CONFIRM_BUTTON)).toBeEnabled();
  await shown(View.CONFIRM_BUTTON).click();
}

it('shows a reset, an approval and a trade as steps; rejecting the last one sends nothing, and the next attempt works', async () => {
  const { chain, from, readBalance } = await openSale();
  await control.setScenario('ledger', 'waits');
  for (const key of '20') await press(Amount.key(key));
  // Read after the leftover approval was mined, so the difference later counts just the
  // transactions of this trade.
  const count = await chain.getTransactionCount({ address: from });
  await confirmTrade();
  // Steps are counted from zero: 0 is the reset, 1 the approval and 2 the trade. The full list is
  // visible before the first press.
  await expect.element(shown(Steps.step(2))).toHaveTextContent('Trade your USDT');
  await pressDevice(true);
  await expect.element(shown(Steps.step(0))).toHaveTextContent('Signed');
  await pressDevice(true);
  await expect.element(shown(Steps.step(1))).toHaveTextContent('Signed');
  await pressDevice(false);
  await expect.element(shown(Steps.step(2))).toHaveTextContent('Not signed');
  expect(await readBalance()).toBe(50_000_000n);
  // The reset and the approval went out and used two nonces; the rejected trade used none.
  expect(await chain.getTransactionCount({ address: from })).toBe(count + 2);
  // The rejected trade is not kept as a failed entry, so just the two sent transactions remain.
  expect(Engine.context.TransactionController.state.transactions).toHaveLength(2);

  await control.setScenario('ledger', 'normal');
  // Trying again leaves the steps and returns to the trade view, where a single click on the
  // confirm button submits.
  await press(Steps.RETRY_BUTTON);
  await expect.element(shown(View.CONFIRM_BUTTON)).toBeEnabled();
  await shown(View.CONFIRM_BUTTON).click();
  await expect.element(shown(PostTrade.VIEW_ACTIVITY_BUTTON)).toBeVisible();
  await vi.waitFor(async () => expect(await readBalance()).toBe(30_000_000n), 30_000);
  await expect.element(shown(Steps.CONTAINER)).not.toBeInTheDocument();
}, 180_000);

it('sends no further requests to the device after the user has left the steps', async () => {
  const { chain, from, readBalance } = await openSale();
  const balance = await readBalance();
  await control.setScenario('ledger', 'waits');
  for (const key of '30') await press(Amount.key(key));
  const count = await chain.getTransactionCount({ address: from });
  await confirmTrade();
  await expect.element(shown(Steps.step(2))).toBeVisible();
  // Must come before the press. The signed reset then stays unmined, which holds back the approval
  // request until the user has left the steps.
  await control.setBlocks({ chainId: 1, blocks: 'manual' });
  await pressDevice(true);
  await expect.element(shown(Steps.step(0))).toHaveTextContent('Signed');
  await shown(Steps.CONTAINER).getByRole('button', { name: 'Back' }).click();
  await expect.element(shown(Steps.CONTAINER)).not.toBeInTheDocument();
  // Mining resumes, so the reset confirms and a sale that was still running would now ask for its
  // next signature.
  await control.setBlocks({ chainId: 1, blocks: 'instant' });
  // The trade can be started again with a new quote.
  await expect.element(shown(View.CONFIRM_BUTTON)).toBeEnabled();
  // Pressed once and directly, because false is the expected answer here and pressDevice would
  // keep repeating until it timed out.
  expect(await control.run('ledger', 'press', { approve: true })).toBe(false);
  // Only the reset, signed before leaving, reached the chain.
  expect(await chain.getTransactionCount({ address: from })).toBe(count + 1);
  expect(await readBalance()).toBe(balance);
}, 180_000);

it('lets a QR device sign each step, and accepts no answer twice', async () => {
  const { readBalance } = await openSale(addQrAccount);
  simulatedPhone.set({ cameraAccess: 'granted' });
  for (const key of '20') await press(Amount.key(key));
  await confirmTrade();
  // The codes are held up only once the scanner shows its text.
  const answerWith = async (codes: readonly string[]) => {
    await shown(Qr.SCAN_BUTTON).click();
    await expect.element(shown(Scanner.STEP_TEXT)).toBeVisible();
    holdBeforeCamera(codes);
  };
  // Holds the signed answer of the preceding step, to be offered again for the next request.
  let earlier: string[] | undefined;
  for (const step of [0, 1, 2]) {
    await expect.element(shown(Qr.CODE)).toBeVisible();
    // Steps 1 and 2 first get the old answer, which must be refused without ending the request;
    // the right answer is then accepted for the same step.
    if (earlier) {
      await answerWith(earlier);
      await expect.element(page.getByRole('alert')).toHaveTextContent('This code answers another request');
    }
    await qrDevice.lookAt(shown(Qr.CODE));
    earlier = await qrDevice.sign();
    await answerWith(earlier);
    // The last signature completes the trade and the steps may close at once, so the final balance
    // is checked instead.
    if (step < 2) await expect.element(shown(Steps.step(step))).toHaveTextContent('Signed');
  }
  await vi.waitFor(async () => expect(await readBalance()).toBe(30_000_000n), 30_000);
}, 240_000);

it('sells several tokens with a device: each step is signed, and a rejection leaves the rest unsold', async () => {
  const { chain, mint, readTokenBalance } = await openPayingWallet({
    screens: BRIDGE_NAVIGATORS,
    hosts: <QuickBuyToasts />,
  });
  const from = await addLedgerAccount(hardware);
  await chain.setBalance({ address: from, value: parseEther('1') });
  await mint(tokens.coin.address, parseEther('100'), from);
  await mint(tokens.dollar.address, 100_000_000n, from);
  // Reads both balances in a fixed order, coin then dollar, which the expected arrays below
  // follow.
  const read = () =>
    Promise.all([tokens.coin.address, tokens.dollar.address].map((token) => readTokenBalance(token, from)));

  await control.setScenario('ledger', 'waits');
  NavigationHolder.navigation?.navigate(RouteNames.BRIDGE.ROOT, { screen: RouteNames.BRIDGE.BATCH_SELL_TOKEN_SELECT });
  // The wallet may find newly minted tokens only at its next poll.
  for (const { symbol } of [tokens.coin, tokens.dollar]) {
    await shown(`${Select.TOKEN_ROW}-${symbol}`).click({ timeout: 90_000 });
  }
  await shown(Select.NEXT_BUTTON).click();
  await expect.element(shown(Review.REVIEW_BUTTON)).toBeEnabled();
  await shown(Review.REVIEW_BUTTON).click();
  await expect.element(shown(Final.SELL_ALL_BUTTON)).toBeEnabled();
  await shown(Final.SELL_ALL_BUTTON).click();
  // Index 3 means that at least four steps are listed before the first press.
  await expect.element(shown(Steps.step(3))).toBeVisible();
  await pressDevice(true);
  await expect.element(shown(Steps.step(0))).toHaveTextContent('Signed');
  await pressDevice(false);
  await expect.element(shown(Steps.RETRY_BUTTON)).toBeVisible();
  // One step was signed, yet neither balance has moved: the rejection of the second step stopped
  // both sales.
  expect(await read()).toEqual([parseEther('100'), 100_000_000n]);

  await control.setScenario('ledger', 'normal');
  // Here trying again leads back to the review, so the review and the final confirmation are both
  // passed a second time.
  await press(Steps.RETRY_BUTTON);
  await expect.element(shown(Review.REVIEW_BUTTON)).toHaveTextContent('Review');
  await expect.element(shown(Review.REVIEW_BUTTON)).toBeEnabled();
  await shown(Review.REVIEW_BUTTON).click();
  await expect.element(shown(Final.SELL_ALL_BUTTON)).toBeEnabled();
  await shown(Final.SELL_ALL_BUTTON).click();
  await vi.waitFor(async () => expect(await read()).toEqual([0n, 0n]), 60_000);
}, 240_000);

it('signs a payment and its token fee as two steps; rejecting the fee sends neither and leaves nothing pending', async () => {
  const value = { '0x1': { isActive: true, batchStatusPollingInterval: 1000 } };
  await control.run('flags', 'override', { flag: 'smartTransactionsNetworks', value });
  await control.run('vigilo', 'offer', { chainId: 1, sendBundle: true });
  // Registered before the wallet opens, so the flag and the bundle offer are withdrawn even if the
  // setup fails. The shared cleanup does not cover them.
  onTestFinished(async () => {
    await control.run('flags', 'forgetOverrides', {});
    await control.run('vigilo', 'offer', { chainId: 1, sendBundle: false });
    getVigiloClient().refresh();
  });
  // The submission hook is plugged into the confirmation here, and its sheet is registered so that
  // the steps can open above it.
  const { ask, chain, mint, readTokenBalance } = await openPayingWallet({
    sheets: HARDWARE_STEPS_SHEETS,
    tables: { confirm: () => ({ submissions: { hardwareWallet: () => useHardwareWalletSubmit } }) },
  });
  // The wallet is already running, so it has to fetch the overridden flag and the new offer before
  // the payment is requested.
  await Engine.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
  getVigiloClient().refresh();
  const from = await addLedgerAccount(hardware);
  // Without any ether the account cannot pay gas itself, so the fee has to be taken from the
  // token.
  await chain.setBalance({ address: from, value: 0n });
  const token = tokens.dollar.address;
  await mint(token, 100_000_000n, from);
  // Compare numbers: a failed comparison of big integers cannot be reported from a browser.
  const read = async (owner: Hex) => Number(await readTokenBalance(token, owner));
  const before = await read(from);
  // A new random address starts at zero, so its balance shows exactly what this test paid.
  const to = privateKeyToAddress(generatePrivateKey());

  await control.setScenario('ledger', 'waits');
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [to, 5_000_000n] });
  const { result } = await ask({ from, to: token, data } as never);
  // The outcome is checked on screen and on the chain. This handler keeps a rejected request from
  // surfacing as an unhandled error.
  result.catch(() => undefined);
  await expect.element(shown(Rows.GAS_FEES_DETAILS)).toHaveTextContent(/[\d.]+ LUSD/);
  await expect.element(shown(Confirm.CONFIRM_BUTTON)).toBeEnabled();
  await shown(Confirm.CONFIRM_BUTTON).click();
  await expect.element(shown(Steps.step(1))).toHaveTextContent('Pay the network fee in LUSD');
  await pressDevice(true);
  await expect.element(shown(Steps.step(0))).toHaveTextContent('Signed');
  await pressDevice(false);
  await expect.element(shown(Steps.step(1))).toHaveTextContent('Not signed');
  // The payment was already signed when the fee was rejected, so it too must be gone from the
  // controller.
  expect(Engine.context.TransactionController.state.transactions).toEqual([]);
  expect(await read(to)).toBe(0);

  // The double click checks that a retry starts once: retryHardwareSteps clears its stored
  // callback before running it, so a second press finds nothing to repeat.
  await shown(Steps.RETRY_BUTTON).dblClick();
  // The retry builds the payment and the fee anew, so both need a signature again.
  await pressDevice(true);
  await pressDevice(true);
  await vi.waitFor(async () => expect(await read(to)).toBe(5_000_000), 30_000);
  await expect.element(shown(Steps.CONTAINER)).not.toBeInTheDocument();
  // No further request may be waiting, which a second payment would have caused.
  expect(await control.run('ledger', 'press', { approve: true })).toBe(false);
  expect(await read(to)).toBe(5_000_000);
  // Of the 15_000_000 units allowed, 5_000_000 are the payment, which leaves less than 10_000_000
  // for the fee.
  expect(await read(from)).toBeGreaterThan(before - 15_000_000);
}, 180_000);

it('shows the steps of a sale above the quick sheet, and returns there after a rejection', async () => {
  const { chain, mint, readTokenBalance } = await openPayingWallet({
    sheets: { ...QUICK_BUY_SHEETS, ...HARDWARE_STEPS_SHEETS },
    hosts: <QuickBuyToasts />,
  });
  const from = await addLedgerAccount(hardware);
  await chain.setBalance({ address: from, value: parseEther('1') });
  const { address: tokenAddress, symbol: tokenSymbol, name: tokenName } = tokens.dollar;
  await mint(tokenAddress, 100_000_000n, from);
  const read = async () => Number(await readTokenBalance(tokenAddress, from));
  const before = await read();
  await control.setScenario('ledger', 'waits');
  const target = { tokenAddress, tokenSymbol, tokenName, chain: 'eip155:1' };
  NavigationHolder.navigation?.navigate(...createQuickBuyNavDetails({ target }));
  await shown(`${QuickBuy.MODE}-sell`).click();
  // The amount buttons count from zero. This one sells the whole balance, as the final balance of
  // 0 confirms.
  await expect.element(shown(QuickBuy.quickAmount(3)), { timeout: 90_000 }).toBeEnabled();
  await shown(QuickBuy.quickAmount(3)).click();
  await expect.element(shown(QuickBuy.CONFIRM)).toBeEnabled();
  await shown(QuickBuy.CONFIRM).click();
  // This token has no old allowance, so there is no reset: step 0 is the approval and step 1 the
  // trade.
  await expect.element(shown(Steps.step(1))).toHaveTextContent('Trade your LUSD');
  await pressDevice(true);
  await pressDevice(false);
  await press(Steps.RETRY_BUTTON);
  // Only the approval was signed, and it moves no tokens.
  expect(await read()).toBe(before);

  await control.setScenario('ledger', 'normal');
  await expect.element(shown(QuickBuy.CONFIRM)).toBeEnabled();
  await shown(QuickBuy.CONFIRM).click();
  await vi.waitFor(async () => expect(await read()).toBe(0), 60_000);
  await expect.element(shown(Steps.CONTAINER)).not.toBeInTheDocument();
  // After a completed sale the quick sheet closes too, unlike after the rejection above.
  await expect.element(shown(QuickBuy.CONFIRM)).not.toBeInTheDocument();
}, 240_000);
