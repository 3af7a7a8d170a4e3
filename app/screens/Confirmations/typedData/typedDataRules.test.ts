/*
 * Checks the rules for typed data on handmade input, without starting the app. Tables cover times,
 * labels of changes and analytics. The later tests build typed data and pass it through the same
 * entry points as the screen: `readSignedFields` for permits, and a minimal request for deals,
 * whose reading also depends on the signer.
 */
import { encodeFunctionData, type Hex, parseAbi } from 'viem';
import { expect, it } from 'vitest';
import { getStateChangeType } from './decodedChanges';
import { formatUTCDateFromUnixTimestamp } from './formatUTCDate';
import { getSignatureDecodingEventProps } from './getSignatureDecodingEventProps';
import { readSignedFields } from './permits';
import { getBeneficiary, getSignedDeal } from './signedDeals';

// Zero and undefined come back unchanged, as do times beyond the range of `Date`: 281474976710655
// seconds are about 2.8e17 ms, over the limit of 8.64e15. Seconds are cut off, not rounded: the
// 2026 row is 10:41:59 and gives 10:41.
it.each([
  [0, 0],
  [undefined, undefined],
  [1, '01 January 1970, 00:00'],
  [1_798_281_719, '26 December 2026, 10:41'],
  [-1, '31 December 1969, 23:59'],
  ['281474976710655', '281474976710655'],
  [`${2n ** 256n - 1n}`, `${2n ** 256n - 1n}`],
])('writes the time %s as %s', (seconds, text) => {
  expect(formatUTCDateFromUnixTimestamp(seconds)).toBe(text);
});

const change = (changeType: string, assetType: string) => ({ changeType, assetType }) as never;
const [coins, cat] = [change('RECEIVE', 'ERC20'), change('RECEIVE', 'ERC721')];
const [listing, bid] = [change('LISTING', 'ERC721'), change('BIDDING', 'ERC20')];

// The same received coins get a label beside a listing but none beside a bid alone, so the label
// depends on the whole list. In the fourth row the change in question is itself the listing, not
// something received.
it.each([
  [[listing, bid], coins, 'nftListingReceive'],
  [[bid], cat, 'nftBiddingReceive'],
  [[bid], coins, undefined],
  [[listing], listing, undefined],
  [undefined, cat, undefined],
])('distinguishes a price from a gain: %#', (changes, received, kind) => {
  expect(getStateChangeType(changes, received)).toBe(kind);
});

it.each([
  [undefined, false, true, {}],
  [{ stateChanges: [] }, false, false, {}],
  [{ stateChanges: [] }, false, true, { decoding_response: 'NO_CHANGE', decoding_description: null }],
  [{ stateChanges: [bid] }, false, true, { decoding_response: 'CHANGE', decoding_change_types: ['BIDDING'] }],
  [{ error: { type: 'X', message: 'why' } }, false, true, { decoding_response: 'X', decoding_description: 'why' }],
  [{ stateChanges: [bid] }, true, true, { decoding_response: 'decoding_in_progress' }],
])('reports the right analytics for a decoding: %#', (data, isLoading, isEnabled, properties) => {
  expect(getSignatureDecodingEventProps(data, isLoading, isEnabled)).toMatchObject(properties);
});

// A refusal must still be read as a permit, with value 0n. The spender is found in both cases
// because `readPermit` tests whether the `approved` field exists, not what it holds. With no
// `token` in the message, the collection is the verifying contract.
it.each([true, false])('reads a permit for a whole collection: %s', (approved) => {
  const [operator, collection] = [`0x${'77'.repeat(20)}`, `0x${'88'.repeat(20)}`];
  const fields = { operator: 'address', approved: 'bool', nonce: 'uint256', deadline: 'uint256' };
  const { permit } = readSignedFields({
    types: { PermitForAll: Object.entries(fields).map(([name, type]) => ({ name, type })) },
    primaryType: 'PermitForAll',
    domain: { name: 'Positions', chainId: 1, verifyingContract: collection },
    message: { operator, approved, nonce: 0, deadline: 4_102_444_800 },
  });
  const grant = { approveMethod: 'setApprovalForAll', isCollectible: true, tokenAddress: collection };
  expect(permit).toMatchObject({
    spender: operator,
    deadline: '4102444800',
    grants: [{ ...grant, value: approved ? 1n : 0n }],
  });
});

it('reads a right to all tokens within a signed call as unlimited', () => {
  const [operator, token] = [`0x${'77'.repeat(20)}`, `0x${'88'.repeat(20)}`];
  // The call data are a four-byte selector and one 32-byte word, hence the 40 address digits
  // padded to 64. The call has no amount, yet the grant must show the largest uint256.
  const { permit } = readSignedFields({
    types: { MetaTransaction: [{ name: 'functionSignature', type: 'bytes' }] },
    primaryType: 'MetaTransaction',
    domain: { chainId: 1, verifyingContract: token },
    message: { functionSignature: `0x959b8c3f${operator.slice(2).padStart(64, '0')}` },
  });
  expect(permit).toMatchObject({ spender: operator, grants: [{ tokenAddress: token, value: 2n ** 256n - 1n }] });
});

type Four = [Hex, Hex, Hex, Hex];

it.each([false, true])(
  'reads every approval within the permit of a vault connector, beside other calls: %s',
  (hasOtherCalls) => {
    const [connector, vault, first, second] = ['55', '66', '77', '88'].map((byte) => `0x${byte.repeat(20)}`) as Four;
    const approve = (spender: Hex) =>
      encodeFunctionData({ abi: parseAbi(['function approve(address, uint256)']), args: [spender, 5n] });
    // Moves tokens but is no approval, so it yields no grant. With it there are three calls and
    // two approvals, and 2 < 3 sets `hasOtherCalls`; without it, 2 < 2 does not.
    const transfer = encodeFunctionData({ abi: parseAbi(['function transfer(address, uint256)']), args: [second, 9n] });
    const batch = parseAbi([
      'struct Item { address target; address account; uint256 value; bytes data; }',
      'function batch(Item[])',
    ]);
    const calls = [approve(first), approve(second), ...(hasOtherCalls ? [transfer] : [])];
    // The calls target the vault, while the signature is for the connector. The grants must
    // therefore name the vault as token.
    const items = calls.map((data) => ({ target: vault, account: first, value: 0n, data }));
    const fields = {
      signer: 'address',
      nonceNamespace: 'uint256',
      deadline: 'uint256',
      value: 'uint256',
      data: 'bytes',
    };
    // `nonceNamespace` makes the reader treat `data` as a call to unfold; without that field,
    // `data` would be ignored.
    const { permit } = readSignedFields({
      types: { Permit: Object.entries(fields).map(([name, type]) => ({ name, type })) },
      primaryType: 'Permit',
      domain: { chainId: 1, verifyingContract: connector },
      message: {
        signer: first,
        nonceNamespace: 0,
        deadline: 9,
        value: 0,
        data: encodeFunctionData({ abi: batch, args: [items] }),
      },
    });
    const grant = { tokenAddress: vault, value: 5n, isCollectible: false };
    // Spenders keep the order of the calls: the first becomes `spender`, the rest `otherSpenders`.
    const spenders = { spender: first, otherSpenders: [second] };
    expect(permit).toMatchObject({ ...spenders, hasOtherCalls, deadline: '9', grants: [grant, grant] });
  },
);

// The byte `Ee` builds the address that stands for the chain's coin, in mixed case. It is
// recognized only because addresses are lowercased on reading, and then the gain has no
// `contractAddress`.
it.each([
  { receiver: 'nobody', bought: '99', gain: { contractAddress: `0x${'99'.repeat(20)}` } },
  { receiver: 'signer', bought: 'Ee', gain: {} },
  { receiver: 'stranger', bought: 'Ee', gain: { address: `0x${'77'.repeat(20)}` } },
] as const)('reads an order to swap tokens that pays $receiver', ({ receiver, bought, gain }) => {
  const [signer, stranger, sellToken, buyToken] = ['66', '77', '88', bought].map((byte) => `0x${byte.repeat(20)}`);
  const fields = {
    ...{ sellToken: 'address', buyToken: 'address', receiver: 'address' },
    ...{ sellAmount: 'uint256', buyAmount: 'uint256', validTo: 'uint32', feeAmount: 'uint256' },
  };
  const data = {
    types: { Order: Object.entries(fields).map(([name, type]) => ({ name, type })) },
    primaryType: 'Order',
    domain: { chainId: 1, verifyingContract: stranger },
    message: {
      ...{ sellToken, buyToken, receiver: { nobody: `0x${'0'.repeat(40)}`, signer, stranger }[receiver] },
      ...{ sellAmount: '1000', buyAmount: '7', validTo: 4_102_444_800, feeAmount: '5' },
    },
  };
  // `from` decides whether the receiver is the signer, and a version of V1 would make the reader
  // return undefined.
  const request = { type: 'eth_signTypedData', version: 'V4', messageParams: { from: signer, data } };
  // The fee is added to what the signer gives: 1000 + 5 = 1005.
  const given = { changeType: 'LISTING', assetType: 'ERC20', amount: '1005', contractAddress: sellToken };
  const gained = { changeType: 'RECEIVE', assetType: 'ERC20', amount: '7', ...gain };
  const isForOther = receiver === 'stranger';
  // The data hold no permit, and the changes of a swap carry no address, so a beneficiary exists
  // only if the order pays somebody else. The zero address as receiver counts as the signer.
  expect(getBeneficiary(request as never)).toBe(isForOther ? stranger : undefined);
  // A payment to a stranger must appear in `othersGain` and not among the changes, where it would
  // look like the signer's gain.
  expect(getSignedDeal(request as never)).toEqual({
    ...(isForOther ? { changes: [given], othersGain: gained } : { changes: [given, gained] }),
    isOrder: true,
    deadline: '4102444800',
  });
});
