/*
 * Pins down the CAIP parsers and chain id conversions: which strings count as ids, how they split
 * and what error a malformed one raises.
 */
import { describe, expect, it } from 'vitest';
import {
  getHexEvmChainId,
  isCaipAssetType,
  isCaipChainId,
  parseCaipAccountId,
  parseCaipAssetType,
  parseCaipChainId,
  toEvmCaipChainId,
  toHex,
} from './index';

describe('chain ids', () => {
  it('are converted between both forms', () => {
    expect(toEvmCaipChainId('0xe708')).toBe('eip155:59144');
    expect(toHex('59144')).toBe('0xe708');
  });

  // A bare decimal such as "137" gives undefined, since only hex and CAIP-2 forms are accepted.
  it.each([
    ['eip155:1', '0x1'],
    ['0x89', '0x89'],
    ['137', undefined],
    ['tron:728126428', undefined],
    ['', undefined],
  ])('%s is the EVM chain %s', (chainId, hex) => {
    expect(getHexEvmChainId(chainId)).toBe(hex);
  });

  // The patterns match the whole string, so an account id or asset type fails although it begins
  // with a valid chain id.
  it.each(['mainnet', 'eip155', 'eip155:', 'EIP155:1', 'eip155:1:0xabc', 'eip155:1/slip44:60', 7])(
    '%s is no chain id',
    (value) => {
      expect(isCaipChainId(value)).toBe(false);
      expect(() => parseCaipChainId(String(value))).toThrow('Invalid CAIP-2 chain ID');
    },
  );
});

it('splits account ids and asset types', () => {
  expect(parseCaipAccountId('eip155:1:0xAb')).toEqual({
    address: '0xAb',
    chainId: 'eip155:1',
    chain: { namespace: 'eip155', reference: '1' },
  });
  expect(parseCaipAssetType('eip155:1/erc20:0xAb')).toMatchObject({
    chainId: 'eip155:1',
    assetNamespace: 'erc20',
    assetReference: '0xAb',
  });
  // A third part names one item of a collection, which is no asset type.
  expect(isCaipAssetType('eip155:1/erc721:0xAb/7')).toBe(false);
  expect(() => parseCaipAssetType('eip155:1')).toThrow('Invalid CAIP-19 asset type');
});
