/*
 * Pins down how a receipt is read: which status values mean success or failure, which log proves a
 * payment, and which error a malformed receipt gives. The cases share one token, sender, recipient
 * and amount, and viem encodes their logs, so topics and data have the form of a real ERC-20
 * event.
 */
import { encodeEventTopics, erc20Abi, pad, toHex } from 'viem';
import { expect, it } from 'vitest';
import { getVornReceiptStatus, getVornTransferProofFromReceipt, VornTransactionFailedError } from '.';

const [token, sender, recipient] = ['1', '2', '3'].map((digit) => `0x${digit.repeat(40)}` as const) as [
  `0x${string}`,
  `0x${string}`,
  `0x${string}`,
];
const hash = `0x${'ab'.repeat(32)}`;
/**
 * The defaults give a matching transfer, so a case overrides just the field that it wants to be
 * wrong.
 */
const transfer = (logIndex: unknown, { value = 5n, to = recipient, address = token } = {}) => ({
  address,
  topics: encodeEventTopics({ abi: erc20Abi, eventName: 'Transfer', args: { from: sender, to } }),
  data: pad(toHex(value)),
  logIndex,
});
const prove = (receipt: unknown, expected?: string) =>
  getVornTransferProofFromReceipt(receipt, token, sender, recipient, 5n, expected);

// The status is compared as text, so '0x01' has no meaning although its value is 1.
it.each([
  [1, 'success'],
  ['0X1', 'success'],
  ['0x01', undefined],
  [0n, 'failed'],
  [true, undefined],
])('the status %s is %s', (status, meaning) => {
  expect(getVornReceiptStatus({ status })).toBe(meaning);
});

it('a payment is proved by the first transfer that matches it exactly', () => {
  const others = [
    transfer('0x0', { value: 6n }),
    transfer('0x1', { to: sender }),
    transfer('0x2', { address: sender }),
  ];
  // Unreadable entries must be skipped without an error. The last two logs both match, and the
  // earlier one has to win, hence index 3.
  const logs = [{}, null, ...others, transfer('0x3'), transfer('0x4')];
  expect(prove({ transactionHash: hash.toUpperCase().replace('0X', '0x'), logs })).toEqual({
    txHash: hash,
    logIndex: 3,
  });
});

it.each([
  [undefined, undefined, 'unavailable'],
  [{ logs: [transfer(1)] }, undefined, 'hash is invalid'],
  [{ transactionHash: hash, logs: [transfer(1)] }, `0x${'1'.repeat(64)}`, 'hash is invalid'],
  [{ transactionHash: hash }, undefined, 'logs are unavailable'],
  [{ transactionHash: hash, logs: [] }, undefined, 'was not found'],
  [{ transactionHash: hash, logs: [transfer('-1')] }, undefined, 'index is invalid'],
])('rejects a receipt without a matching transfer, case %#', (receipt, expected, message) => {
  expect(() => prove(receipt, expected)).toThrow(message);
});

it('a reverted payment has failed, even if its receipt has no logs', () => {
  // The status has to be looked at before the missing logs.
  expect(() => prove({ transactionHash: hash, status: '0x0' })).toThrow(VornTransactionFailedError);
});
