/*
 * Encodes a deposit in each of the two forms and checks which address readDepositRecipient gets
 * back out of the call data.
 */
import { encodeFunctionData, pad, parseAbi } from 'viem';
import { expect, it } from 'vitest';
import { readDepositRecipient } from './readDepositRecipient';

const [user, stranger] = [`0x${'a1'.repeat(20)}`, `0x${'b2'.repeat(20)}`] as const;

function encode(form: 'depositV3' | 'deposit', message: `0x${string}`) {
  const type = form === 'deposit' ? 'bytes32' : 'address';
  const toType = (address: `0x${string}`) => (form === 'deposit' ? pad(address) : address);
  const types = [type, type, type, type, 'uint256', 'uint256', 'uint256', type, 'uint32', 'uint32', 'uint32', 'bytes'];
  const abi = parseAbi([`function ${form}(${types.join(', ')})` as 'function deposit(bytes)']);
  // Only the second argument is the stranger. The other address slots hold the user, so reading
  // the wrong slot would fail the test.
  const [depositor, recipient] = [toType(user), toType(stranger)];
  const args = [depositor, recipient, depositor, depositor, 5n, 5n, 10n, depositor, 1, 2, 3, message];
  return encodeFunctionData({ abi, functionName: form, args: args as never } as never) as `0x${string}`;
}

it.each([
  { form: 'depositV3', message: '0x', recipient: stranger },
  { form: 'deposit', message: '0x', recipient: stranger },
  { form: 'deposit', message: '0x01', recipient: undefined },
] as const)('reads whom $form pays, with the message $message: $recipient', ({ form, message, recipient }) => {
  // The address form decodes to a mixed-case checksum address, so the case is evened out before
  // comparing.
  expect(readDepositRecipient(encode(form, message))?.toLowerCase()).toBe(recipient);
});

it('returns nothing for other calls', () => {
  // The first has no selector and the second matches neither form, so decoding throws and the
  // result is undefined.
  expect([readDepositRecipient('0x'), readDepositRecipient('0x12345678')]).toEqual([undefined, undefined]);
});
