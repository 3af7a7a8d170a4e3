/*
 * Checks the table of approval calls, their reader and their editor against the ABI encoder of
 * viem, so that a wrong selector, argument position or amount width shows up as a mismatch.
 * Well-formed calls go through both reader and editor; hand-built malformed ones only through the
 * reader.
 */
import { type Abi, encodeFunctionData, type Hex, maxUint160, pad, parseAbi, toFunctionSelector, toHex } from 'viem';
import { expect, it } from 'vitest';
import { APPROVAL_CALLS, readApproval, withApprovalAmount } from './approvalCalls';

const [SPENDER, TOKEN, PERMIT2] = ['22', '33', '44'].map((byte) => `0x${byte.repeat(20)}`) as [Hex, Hex, Hex];
const word = (value: Hex | number) => pad(typeof value === 'number' ? toHex(value) : value).slice(2);

// Keys and values of the table come in the same order, so each computed selector is compared with
// its own key.
it('identifies each call by its first four bytes', () => {
  const signatures = Object.values(APPROVAL_CALLS).map(({ signature }) => signature);
  expect(signatures.map((signature) => toFunctionSelector(signature))).toEqual(Object.keys(APPROVAL_CALLS));
});

/**
 * `withApprovalAmount` throws for the calls left out here.
 */
const withAmounts = Object.values(APPROVAL_CALLS).filter(({ method }) => method !== 'setApprovalForAll');

it.each(withAmounts)('reads and edits $signature as a contract would decode it', ({ signature, method }) => {
  const abi: Abi = parseAbi([`function ${signature}` as string]);
  const isPermit2 = method === 'permit2Approve';
  const encode = (amount: bigint) => {
    // The token id 7 stands between spender and amount, which tests `spenderIndex`.
    const ids = signature.includes('uint256,uint256') ? [7n] : [];
    const args = isPermit2
      ? [TOKEN, SPENDER, amount, 9]
      : [SPENDER, ...ids, amount, ...(signature.includes('bytes') ? ['0x01'] : [])];
    return encodeFunctionData({ abi, args });
  };
  // The largest amount that fits every call, as Permit2 has only 160 bits for it.
  expect(readApproval({ to: isPermit2 ? PERMIT2 : TOKEN, data: encode(maxUint160) })).toEqual({
    approveMethod: method,
    tokenAddress: TOKEN,
    spender: SPENDER,
    value: maxUint160,
    isAlone: !signature.startsWith('approveAndCall'),
    ...(isPermit2 && { expiration: '9' }),
  });
  expect(withApprovalAmount(encode(maxUint160), 5n)).toBe(encode(5n));
  expect(() => withApprovalAmount(encode(1n), isPermit2 ? maxUint160 + 1n : -1n)).toThrow('does not fit');
});

// Missing digits count as zeros on the right: a last word of just `01` is 1 followed by 62 hex
// zeros, or 2^248.
it.each([
  { data: `0x095EA7B3${word(SPENDER)}${word(5)}`, read: { approveMethod: 'approve', value: 5n } },
  { data: `0x095ea7b3${word(SPENDER)}01`, read: { value: 1n << 248n } },
  { data: `0xa22cb465${word(SPENDER)}${word(2)}`, read: { approveMethod: 'setApprovalForAll', value: 2n } },
  { data: `0x558a7297${word(SPENDER)}${word(1)}`, read: { approveMethod: 'setApprovalForAll', value: 1n } },
  {
    data: `0x9f5c462a${word(TOKEN)}${word(SPENDER)}${word(1)}`,
    read: { approveMethod: 'setApprovalForAll', value: 1n },
  },
  { data: `0x959b8c3f${word(SPENDER)}`, read: { approveMethod: 'setApprovalForAll', value: 1n } },
  { data: `0x87517c45${word(TOKEN)}${word(SPENDER)}${word(5)}`, read: { value: 5n } },
  { data: `0x095ea7b3${word(SPENDER)}${word(0)}`, value: '0x1', read: { value: 0n, isAlone: false } },
])('finds the permission, also in malformed calls: $read', ({ read, ...call }) => {
  // Compares only the listed fields, so each row names what matters to it.
  expect(readApproval({ to: TOKEN, ...call })).toMatchObject({ spender: SPENDER, tokenAddress: TOKEN, ...read });
});
