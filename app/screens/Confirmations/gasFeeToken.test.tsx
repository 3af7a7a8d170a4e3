/*
 * Drives the confirmation screen in a browser and checks transfers whose network fee is paid in a
 * token instead of the chain's coin. Each test opens a funded wallet, raises a request with ask,
 * waits for the rows to show the fee, and compares the screen or the balances with the fee quoted
 * in the controller's state. The first and last tests also confirm, then read the balances on the
 * chain.
 */
import type { Hex } from '@nembra/primitives';
import { tokens } from 'local-world/addresses';
import { encodeFunctionData, erc20Abi, formatUnits, parseEther, toHex } from 'viem';
import { generatePrivateKey, privateKeyToAddress } from 'viem/accounts';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { openPayingWallet } from '~/test/openPayingWallet';
import { requestConfirmation } from './index';
import {
  GasFeeTokenSelectorsIDs as FeeTokenIDs,
  ConfirmationSelectorsIDs as IDs,
  ConfirmationRowComponentIDs as Rows,
} from './testIds';

/**
 * One whole token in its smallest units, at six decimals: 10n * UNITS is 10_000_000n, which
 * formatUnits with 6 turns back into "10".
 */
const UNITS = 1_000_000n;
const { address: token } = tokens.dollar;

const byId = (testId: string) => page.getByTestId(testId);
const see = (testId: string, text: string | RegExp) => expect.element(byId(testId)).toHaveTextContent(text);
const stranger = () => privateKeyToAddress(generatePrivateKey());
const transfer = (to: Hex, amount: bigint) =>
  encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [to, amount] });
/**
 * Reads the newest entry of the controller's list, so it is only meaningful once ask has added the
 * request.
 */
const lastTransaction = () => Engine.context.TransactionController.state.transactions.at(-1)!;

it('pays the fee in the token that the user chooses, and charges the amount shown', async () => {
  const { ask, chain, from, readTokenBalance } = await openPayingWallet();
  // The feature flags say which chains support smart accounts.
  await Engine.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
  const to = stranger();
  await ask({ to, value: toHex(parseEther('0.5')) });
  await see(FeeTokenIDs.BUTTON, 'ETH');
  await byId(FeeTokenIDs.BUTTON).click();
  await byId(FeeTokenIDs.option('LUSD')).click();
  await see(FeeTokenIDs.BUTTON, 'LUSD');
  await see(Rows.GAS_FEES_DETAILS, /[\d.]+ LUSD.*Smart account/);
  // Read before confirming, so that the balance check below compares the charge with the amount
  // that was quoted to the user.
  const fee = BigInt(lastTransaction().gasFeeTokens![0]!.amount);
  await byId(IDs.CONFIRM_BUTTON).click();
  // The transfer lands some time after the click, hence the poll. Once it has, the balances below
  // can be read directly.
  await expect.poll(() => chain.getBalance({ address: to })).toBe(parseEther('0.5'));
  // The exact match leaves no room for gas paid in coins, however little.
  expect(await chain.getBalance({ address: from })).toBe(parseEther('2'));
  expect(await readTokenBalance(token, from)).toBe(100n * UNITS - fee);
});

it('adds a fee in the same token to the total', async () => {
  // Without coins the fee has to come from the token, so this test has no step that chooses one.
  const { ask } = await openPayingWallet({}, { coins: '0' });
  await ask({ to: token, data: transfer(stranger(), 10n * UNITS) });
  await see(Rows.GAS_FEES_DETAILS, /[\d.]+ LUSD/);
  // Added up in smallest units before formatting, so nothing is rounded: a fee of 250_000n gives
  // 10_250_000n, shown as "10.25".
  const total = formatUnits(10n * UNITS + BigInt(lastTransaction().gasFeeTokens![0]!.amount), 6);
  await see(Rows.TOTAL, `${total} LUSD`);
});

it('deducts the fee when all of the token that pays it is sent', async () => {
  const { ask, from, readTokenBalance } = await openPayingWallet({}, { coins: '0' });
  const to = stranger();
  // The wallet holds 100 tokens, so the full amount leaves nothing for the fee. In max mode the
  // amount may shrink to make room for it.
  await requestConfirmation(() => ask({ to: token, data: transfer(to, 100n * UNITS) }), { maxValueMode: true });
  await see(Rows.GAS_FEES_DETAILS, /[\d.]+ LUSD/);
  // Two digits before the point mean an amount below 100, so the screen must already show the
  // reduced figure.
  await see(Rows.HERO_AMOUNT, /^\d\d\.\d+ LUSD/);
  await byId(IDs.CONFIRM_BUTTON).click();
  await expect.poll(() => readTokenBalance(token, to)).toBeGreaterThan(80n * UNITS);
  // Less than a tenth of a token, 100_000n, may stay behind. The bound is loose, so a small
  // remainder passes.
  expect(await readTokenBalance(token, from)).toBeLessThan(UNITS / 10n);
});
