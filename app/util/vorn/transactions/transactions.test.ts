/*
 * Pins down the edge cases of the helpers for amounts, payment errors, action ids and order burns.
 * The tables pair an input with its exact result, and the burn test starts from one valid record
 * and spoils a single property at a time.
 */
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { expect, it } from 'vitest';
import {
  createVornReturnToSourceActionId,
  getVornReturnToSourceStage,
  isVornOrderBurnTransaction,
  normalizeVornPaymentError,
  parseVornAmount,
  VornTransactionFailedError,
  VornTransactionPendingError,
  VornWalletContextChangedError,
} from '..';

// The decimals scale the text: 1.5 with 6 decimals becomes 1500000. Outer spaces are ignored, and
// one side of the point may be empty.
it.each([
  [' 1.5 ', 6, 1_500_000n],
  ['.5', 1, 5n],
  ['7.', 0, 7n],
  ['0', 18, 0n],
])('%j with %i decimals is %s', (text, decimals, raw) => expect(parseVornAmount(text, decimals)).toBe(raw));

it.each([
  ['1.1234567', 6, 'VORN amount has more than 6 decimal places'],
  ['1', 256, 'Invalid VORN amount'],
  ['.', 6, 'Invalid VORN amount'],
  ['1,5', 6, 'Invalid VORN amount'],
  ['1e3', 6, 'Invalid VORN amount'],
  ['-1', 6, 'Invalid VORN amount'],
])('%j with %i decimals is not an amount', (text, decimals, message) => {
  expect(() => parseVornAmount(text, decimals)).toThrow(message);
});

it.each([
  [{ code: 4001 }, 'USER_REJECTED'],
  [new Error('Nembra Tx Signature: User denied transaction signature.'), 'USER_REJECTED'],
  ['Insufficient balance to cover the gas', 'INSUFFICIENT_GAS_BALANCE'],
  [new Error('insufficient balance\nno gas'), undefined],
  [new VornTransactionFailedError('0x'), undefined],
  [new VornTransactionPendingError(), undefined],
  [new VornWalletContextChangedError(), undefined],
])('%j is recognised as %s', (error, code) => {
  const known = normalizeVornPaymentError(error);
  expect((known as { code?: string }).code).toBe(code);
  // An error that is not recognised must come back as the same object, so its class and message
  // survive.
  if (!code) expect(known).toBe(error);
});

it('an action id tells its stage', () => {
  expect(getVornReturnToSourceStage(createVornReturnToSourceActionId('exchange-buy'))).toBe('exchange-buy');
  // An unknown stage behind the known prefix falls back to 'workflow', while an id without the
  // prefix has no stage.
  expect(getVornReturnToSourceStage('vorn-return-to-source:later:1')).toBe('workflow');
  expect(getVornReturnToSourceStage('order-payment')).toBeUndefined();
});

it('only a plain transfer of the burned token for an order is a burn', () => {
  const word = (digits: string) => digits.padStart(64, '0');
  // The call data is a four-byte selector followed by the recipient and the amount, each padded to
  // 64 hex digits.
  const burn = `0xa9059cbb${word('dead')}${word('7')}`;
  const txParams = { to: '0xA48A1412298d50f1050e2d7796542be7765d0de9', data: burn };
  const record = {
    origin: 'nembra',
    actionId: createVornReturnToSourceActionId('order-payment'),
    type: TransactionType.tokenMethodTransfer,
    chainId: '0xA',
    txParams,
  };
  const isBurn = (changes: object, params: object = {}) =>
    isVornOrderBurnTransaction({
      ...record,
      txParams: { ...txParams, ...params },
      ...changes,
    } as unknown as TransactionMeta);
  expect(isBurn({})).toBe(true);
  for (const changes of [
    { actionId: createVornReturnToSourceActionId('workflow') },
    { nestedTransactions: [{}] },
    { origin: 'https://site.example' },
    { chainId: '0x1' },
  ]) {
    expect(isBurn(changes)).toBe(false);
  }
  // In turn: a native value is attached, the amount is zero, and one byte follows the arguments.
  for (const params of [{ value: '0x1' }, { data: `0xa9059cbb${word('dead')}${word('')}` }, { data: `${burn}00` }]) {
    expect(isBurn({}, params)).toBe(false);
  }
});
