import { ZERO_ADDRESS } from '@nembra/primitives';
import { describe, expect, it } from 'vitest';
import { derivePredefinedRecipientParams } from '../derivePredefinedRecipientParams';
import { convertCurrency, formatToFixedDecimals, isValidPositiveNumericString, toTokenMinimalUnit } from './amounts';
import { isNativeToken } from './isNativeToken';
import { prepareEVMTransaction } from './prepareEVMTransaction';

const from = `0x${'11'.repeat(20)}` as const;
const to = `0x${'22'.repeat(20)}` as const;
const token = { address: `0x${'33'.repeat(20)}`, chainId: '0x1' };
const words = (...values: string[]) => values.map((value) => value.replace('0x', '').padStart(64, '0')).join('');

describe('amounts', () => {
  it.each([
    ['1.5', 6, 1_500_000n],
    ['0.1234569', '6', 123_456n],
    ['.5', 1, 5n],
    ['7.9', 0, 7n],
    ['', 18, 0n],
    ['123456789012345678.000000000000000001', 18, 123456789012345678000000000000000001n],
  ])('converts %s with %s decimals to %s', (text, decimals, units) => {
    expect(toTokenMinimalUnit(text, decimals)).toBe(units);
  });

  it.each(['1e-7', '-1', '0x10', '1.2.3', '1,5'])('%s is no amount', (text) => {
    expect(() => toTokenMinimalUnit(text, 18)).toThrow();
    expect(isValidPositiveNumericString(text)).toBe(false);
  });

  it.each<[Parameters<typeof formatToFixedDecimals>, string]>([
    [['1234.5678999', 9], '1234.56789'],
    [['0.000001'], '< 0.00001'],
    [['0.000001', 5, false], '0'],
    [['0.4', 0], '< 1'],
    [['100', 0], '100'],
    [['2.50000', 5, true, false], '2.50000'],
    [['-3.14159265', 3], '3.141'],
    [['0.0000'], '0'],
    [[undefined], '0'],
  ])('formats %j as %s', (input, text) => {
    expect(formatToFixedDecimals(...input)).toBe(text);
  });

  it('converts exactly, and cuts off excess decimals', () => {
    expect([convertCurrency('2', '1.5', 0, 2, true), convertCurrency('2', '1.5', 0, 2)]).toEqual(['3', '3.00']);
    expect(convertCurrency('9007199254740993.9', '0.999', 1, 2)).toBe('8998192055486252.90');
  });
});

describe('a transfer', () => {
  it.each([
    { asset: { ...token, address: ZERO_ADDRESS }, value: '0.01', sent: { to, value: '0x2386f26fc10000', data: '0x' } },
    { asset: { ...token, decimals: 6 }, value: '1.5', sent: { data: `0xa9059cbb${words(to, '16e360')}` } },
    { asset: { ...token, decimals: 0 }, value: '10', sent: { data: `0xa9059cbb${words(to, 'a')}` } },
    { asset: { ...token, standard: 'ERC721', tokenId: '10' }, sent: { data: `0x23b872dd${words(from, to, 'a')}` } },
    {
      asset: { ...token, standard: 'ERC1155', tokenId: '10' },
      sent: { data: `0xf242432a${words(from, to, 'a', '1', 'a0', '0')}` },
    },
  ] as const)('of $asset', ({ asset, value, sent }) => {
    expect(prepareEVMTransaction(asset, { from, to, value })).toEqual({
      from,
      to: token.address,
      value: '0x0',
      ...sent,
    });
  });

  it('fails for a token without decimals', () => {
    expect(() => prepareEVMTransaction(token, { from, to, value: '1' })).toThrow('decimals');
  });

  it('recognizes a native coin only by the address for its own chain', () => {
    const address = '0x0000000000000000000000000000000000001010';
    expect(['0x89', '0x1'].map((chainId) => isNativeToken({ address, chainId }))).toEqual([true, false]);
  });
});

it.each([
  ['0x70997970C51812dc3A010C7d01b50e0d17dc79C8', 'evm'],
  ['0x70997970c51812dc3A010C7d01b50e0d17dc79C8', undefined],
  ['So11111111111111111111111111111111111111112', 'solana'],
  ['1A1zP1eP5QGefi2DMPTfTL5SLmv7DivfNa', 'bitcoin'],
  ['TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t', 'tron'],
  ['hello', undefined],
])('%s is an address of %s', (address, chainType) => {
  expect(derivePredefinedRecipientParams(address)).toEqual(chainType && { address, chainType });
});
