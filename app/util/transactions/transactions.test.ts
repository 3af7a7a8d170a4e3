/*
 * Exercises call data, fees, recipient names and account upgrades through the folder's index, as
 * other code would import them. Encoders are compared with viem's independent encoding or decoded
 * again, so a wrong selector or word position shows up. The fee cases use small numbers that can
 * be checked by hand.
 */
import { sampleAccount } from '@nembra/test-kit';
import { decodeFunctionData, encodeFunctionData, erc20Abi, parseAbi } from 'viem';
import { describe, expect, it } from 'vitest';
import { accountSupports7702 } from '~/util/transaction-controller';
import {
  calculateAmountsEIP1559,
  calculateEIP1559GasFeeHexes,
  decodeTransferData,
  generateApprovalData,
  generateTransferData,
  generateTxWithNewTokenAllowance,
  getGasValuesForReplacement,
  getMethodData,
  getTransactionToName,
  UINT256_BN_MAX_VALUE,
  updateApprovalAmount,
  validateTransactionActionBalance,
} from './index';

const SPENDER = '0x2222222222222222222222222222222222222222';
/**
 * Pads hex digits to one 32-byte ABI word.
 */
const word = (hex: string) => hex.padStart(64, '0');

describe('token calls', () => {
  it('match the ERC-20 encoding, and are decoded exactly', () => {
    // Far above 2^53, so a detour through a JavaScript number would change the last digits and
    // fail the test.
    const amount = 1234567890123456789012n;
    const data = generateTransferData('transfer', { toAddress: SPENDER, amount: amount.toString(16) })!;
    expect(data).toBe(encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [SPENDER, amount] }));
    expect(decodeTransferData('transfer', data)).toEqual([
      SPENDER,
      '1234567890123456789012',
      word(amount.toString(16)),
    ]);
    const from = `0x${'1'.repeat(40)}`;
    // Token ids are hex on the way in and decimal on the way out: 0x10 comes back as 16.
    const item = generateTransferData('transferFrom', { fromAddress: from, toAddress: SPENDER, tokenId: '0x10' })!;
    expect(decodeTransferData('transferFrom', item)).toEqual([from, SPENDER, '16']);
    expect(() => generateTransferData('transfer', {})).toThrow("'toAddress' and 'amount' must be defined");
    // An unknown type gives undefined, whereas missing fields of a known type throw.
    expect(generateTransferData('burn', {})).toBeUndefined();
  });

  it('approve the requested amount and keep the approval method', () => {
    // The data starts with the selector of increaseAllowance. The new data must keep it and change
    // just the amount, because the approve selector would set the allowance instead of adding to
    // it.
    const increase = `0x39509351${word(SPENDER.slice(2))}${word('1')}` as const;
    expect(generateApprovalData({ spender: SPENDER, value: '0x5', data: increase })).toBe(
      `0x39509351${word(SPENDER.slice(2))}${word('5')}`,
    );
    // With no existing data, the approve selector is used, which is why erc20Abi can decode the
    // result.
    const approve = (amount: string) => {
      const { data } = generateTxWithNewTokenAllowance(amount, 18, SPENDER, { data: undefined });
      return decodeFunctionData({ abi: erc20Abi, data: data! }).args?.[1];
    };
    expect(approve('1.5')).toBe(1_500_000_000_000_000_000n);
    // 10^70 tokens with 18 decimals are 10^88 units, more than a uint256 can hold (about 1.16 ×
    // 10^77), so the amount is capped.
    expect(approve(`1${'0'.repeat(70)}`)).toBe(UINT256_BN_MAX_VALUE);
  });

  // The amount is the second argument in two methods and the third in the last, whose token,
  // spender and expiration must survive. With 6 decimals, 2.5 tokens become 2,500,000 units.
  it.each([
    { method: 'approve(address spender, uint256 amount)', args: [SPENDER, 1n], changed: [SPENDER, 2_500_000n] },
    {
      method: 'increaseAllowance(address spender, uint256 amount)',
      args: [SPENDER, 1n],
      changed: [SPENDER, 2_500_000n],
    },
    {
      method: 'approve(address token, address spender, uint160 amount, uint48 expiration)',
      args: [SPENDER, SPENDER, 1n, 7],
      changed: [SPENDER, SPENDER, 2_500_000n, 7],
    },
  ])('take another amount in $method', ({ method, args, changed }) => {
    const abi = parseAbi([`function ${method}`] as never) as never;
    const data = encodeFunctionData({ abi, args } as never);
    expect(decodeFunctionData({ abi, data: updateApprovalAmount(data, '2.5', 6) }).args).toEqual(changed);
  });

  // The cases cover data too short for a selector, a selector in upper case, one written out in
  // the table, and one that passes the length check but has no local name.
  it.each([
    { data: '0x', result: {} },
    { data: '0xA9059CBB00', result: { name: 'transfer' } },
    { data: '0xb88d4fde00', result: { name: 'safetransferfrom' } },
    { data: '0x12345678', result: {} },
  ])('the method of $data is $result', async ({ data, result }) => {
    expect(await getMethodData(data, 'mainnet')).toEqual(result);
  });
});

describe('fees', () => {
  // The gas price is 10 gwei and the rate 1.1, so 11 gwei × 21,000 gas is the exact limit. One
  // gwei less is too little.
  it.each([
    { balance: 11n * 21_000n, isLacking: false },
    { balance: 11n * 21_000n - 1n, isLacking: true },
  ])(
    'a balance of $balance gwei is too low for a replacement with a higher fee: $isLacking',
    ({ balance, isLacking }) => {
      const { address } = sampleAccount!;
      // The sender is in lower case while the balances are keyed by the account's address as
      // given, so the lookup has to normalise it.
      const txParams = { from: address.toLowerCase(), gas: '0x5208', gasPrice: '0x2540be400', value: '0x0' } as never;
      const accounts = { [address]: { balance: `0x${(balance * 10n ** 9n).toString(16)}` } };
      expect(validateTransactionActionBalance({ txParams }, '1.1', accounts)).toBe(isLacking);
      // A layer 1 fee of a single wei exceeds even the balance that was just enough.
      expect(validateTransactionActionBalance({ txParams, layer1GasFee: '0x1' }, '1.1', accounts)).toBe(true);
      // An unknown account is not reported as lacking funds.
      expect(validateTransactionActionBalance({ txParams }, '1.1', {})).toBe(false);
    },
  );

  it('add up to the minimum and maximum cost', () => {
    const fees = calculateEIP1559GasFeeHexes({
      gasLimitHex: '0x64',
      estimatedBaseFeeHex: '0xa',
      suggestedMaxFeePerGasHex: '0x1e',
      suggestedMaxPriorityFeePerGasHex: '0x2',
    });
    // (10 + 2) × 100 = 1200 = 0x4b0, and 30 × 100 = 3000 = 0xbb8.
    expect([fees.gasFeeMinHex, fees.gasFeeMaxHex]).toEqual(['0x4b0', '0xbb8']);
    const totals = calculateAmountsEIP1559({
      value: '0xde0b6b3a7640000',
      nativeCurrency: 'ETH',
      currentCurrency: 'usd',
      conversionRate: 2_000,
      gasFeeMinNative: '0.1',
      gasFeeMaxNative: '0.2',
      gasFeeMinConversion: 200,
      gasFeeMaxConversion: 400,
      gasFeeMinHex: fees.gasFeeMinHex,
      gasFeeMaxHex: fees.gasFeeMaxHex,
    });
    expect(totals).toMatchObject({
      totalMinNative: '1.1',
      totalMaxNative: '1.2',
      totalMinConversion: 2200,
      totalMaxConversion: 2400,
    });
  });

  // At 1.1 the previous fees of 20 and 10 wei rise to at least 22 and 11. The chosen maximum of
  // 100 stays, but the chosen tip of 1 is lifted to 11.
  it.each([
    {
      chosen: { maxFeePerGas: '0x64', maxPriorityFeePerGas: '0x1' },
      result: { maxFeePerGas: '0x64', maxPriorityFeePerGas: '0xb' },
    },
    { chosen: undefined, result: { maxFeePerGas: '0x16', maxPriorityFeePerGas: '0xb' } },
  ] as const)('of a replacement are $result for the choice $chosen', ({ chosen, result }) => {
    const previous = { maxFeePerGas: '0x14', maxPriorityFeePerGas: '0xa' } as const;
    expect(getGasValuesForReplacement(chosen, previous, 1.1)).toEqual(result);
  });
});

it('names a recipient by ENS name, address book or account name', () => {
  const { address } = sampleAccount!;
  const named = { ...sampleAccount!, metadata: { ...sampleAccount!.metadata, name: 'Savings' } };
  // The recipient is passed in lower case, so a match also depends on the address being converted
  // to its checksum form.
  const nameOf = (name: string, ensRecipient?: string) =>
    getTransactionToName({
      addressBook: { '0x1': { [address]: { address, name, chainId: '0x1', memo: '', isEns: false } } },
      chainId: '0x1',
      toAddress: address.toLowerCase(),
      internalAccounts: [named],
      ensRecipient,
    });
  // The last call leaves the address book name empty, which must count as no name and fall through
  // to the account's own.
  expect([nameOf('Ada', 'ada.eth'), nameOf('Ada'), nameOf('')]).toEqual(['ada.eth', 'Ada', 'Savings']);
});

it.each([
  { keyring: { type: 'HD Key Tree' }, isSupported: true },
  { keyring: { type: 'Ledger Hardware' }, isSupported: false },
  { keyring: undefined, isSupported: true },
])('an account of the keyring $keyring can be upgraded: $isSupported', async ({ keyring, isSupported }) => {
  // An undefined keyring makes the lookup throw; the expected answer is then still true.
  const getKeyringForAccount = async () => {
    if (!keyring) throw new Error('No keyring');
    return keyring;
  };
  expect(await accountSupports7702('0x1', () => ({ getKeyringForAccount }))).toBe(isSupported);
});
