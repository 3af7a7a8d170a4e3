/*
 * Checks that asset ids and chain ids reach one normal form from any accepted spelling, since
 * differing spellings of one asset would not match as keys. Strict functions throw on input they
 * cannot read, and their safe counterparts hand it back unchanged. Native assets and staking
 * contracts are covered as special cases.
 */
import { describe, expect, it } from 'vitest';
import { SolScope } from './accounts';
import {
  formatAddressToAssetId,
  isStakingContractAssetId,
  normalizeAssetId,
  STAKING_CONTRACT_ADDRESS_BY_CHAINID,
  safeNormalizeAssetId,
} from './assetIds';
import { formatChainIdToCaip, formatChainIdToHex, safeFormatChainIdToHex } from './chainIdForms';
import { getNativeAssetForChainId, getNativeTokenAddress, ZERO_ADDRESS } from './nativeAssets';

const TOKEN = '0x9cfD2b89CB80a7421d33C562c89Ce9f8B3E87259';
const token = TOKEN.toLowerCase();
const MINT = 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v';

describe('asset ids', () => {
  // EVM token addresses are lower-cased and hex chain references become decimal, 0x89 to 137, but
  // a Solana mint keeps its case. Normalising the result again has to change nothing.
  it.each([
    [`eip155:1/erc20:${TOKEN}`, `eip155:1/erc20:${token}`],
    [`eip155:0x89/erc20:${TOKEN}`, `eip155:137/erc20:${token}`],
    ['eip155:1/slip44:60', 'eip155:1/slip44:60'],
    [`${SolScope.Mainnet}/token:${MINT}`, `${SolScope.Mainnet}/token:${MINT}`],
  ])('%s is stored as %s', (given, normal) => {
    expect(normalizeAssetId(given)).toBe(normal);
    expect(normalizeAssetId(normal)).toBe(normal);
  });

  it.each(['eip155:1', 'eip155:main/slip44:60', ''])('"%s" has no normal form', (text) => {
    expect(() => normalizeAssetId(text)).toThrow();
    expect(safeNormalizeAssetId(text)).toBe(text);
  });

  // The zero address means the native asset only where one is known: chain 56 gives slip44, while
  // 1337 keeps it as an ERC-20 address. A full asset id needs no chain, and unreadable input gives
  // undefined.
  it.each([
    [TOKEN, '0x1', `eip155:1/erc20:${token}`],
    [ZERO_ADDRESS, 56, 'eip155:56/slip44:714'],
    [getNativeTokenAddress('0x89'), 'eip155:137', 'eip155:137/slip44:966'],
    [ZERO_ADDRESS, '0x539', `eip155:1337/erc20:${ZERO_ADDRESS}`],
    [MINT, SolScope.Mainnet, `${SolScope.Mainnet}/token:${MINT}`],
    [`eip155:1/erc20:${TOKEN}`, undefined, `eip155:1/erc20:${token}`],
    ['0x12', '0x1', undefined],
    [TOKEN, 'mainnet', undefined],
  ])('%s on %s is %s', (address, chainId, assetId) => {
    expect(formatAddressToAssetId(address, chainId)).toBe(assetId);
  });

  it('recognises a staking position in any spelling, on its own chain only', () => {
    // Changes the shared exported map, and the entry stays for later tests in this file. The map
    // has to remain writable for this.
    Object.assign(STAKING_CONTRACT_ADDRESS_BY_CHAINID, { '0x1': '0x57a4ed0000000000000000000000000000000001' });
    expect(isStakingContractAssetId('eip155:1/erc20:0x57A4ED0000000000000000000000000000000001')).toBe(true);
    expect(isStakingContractAssetId('eip155:10/erc20:0x57a4ed0000000000000000000000000000000001')).toBe(false);
  });

  it('reads a chain id in every form, and refuses invalid ones', () => {
    for (const chainId of ['0x89', '137', 137, 'eip155:137']) {
      expect([formatChainIdToHex(chainId), formatChainIdToCaip(chainId)]).toEqual(['0x89', 'eip155:137']);
    }
    expect(() => formatChainIdToHex(SolScope.Mainnet)).toThrow();
    expect(() => formatChainIdToHex('')).toThrow();
    // A Solana id comes back unchanged, so callers of the safe form cannot rely on getting hex.
    expect(['eip155:1', '10', SolScope.Mainnet].map(safeFormatChainIdToHex)).toEqual(['0x1', '0xa', SolScope.Mainnet]);
    expect(() => getNativeAssetForChainId('0x539')).toThrow();
  });
});
