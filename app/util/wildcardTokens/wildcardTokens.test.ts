/*
 * Checks two tables of cases: whether a symbol passes the allow and block lists on a chain, and
 * which of two configured lists is used.
 */
import { describe, expect, it } from 'vitest';
import { getWildcardTokenListFromConfig, isTokenAllowed, type WildcardTokenList } from './index';

describe('a wildcard list of tokens', () => {
  it.each<{
    symbol: string;
    allow: WildcardTokenList;
    block?: WildcardTokenList;
    chainId?: string;
    isAllowed: boolean;
  }>([
    { symbol: 'usdc', allow: { '0x1': ['USDC'] }, chainId: '0x1', isAllowed: true },
    { symbol: 'USDC', allow: { '0x1': ['USDC'] }, chainId: '0x38', isAllowed: false },
    { symbol: 'USDC', allow: { '*': ['USDC'] }, chainId: '0x38', isAllowed: true },
    { symbol: 'USDC', allow: {}, block: { '*': ['*'] }, chainId: '0x1', isAllowed: false },
    { symbol: 'USDC', allow: {}, block: { '0x1': ['DAI'] }, chainId: '0x1', isAllowed: true },
    { symbol: 'USDC', allow: {}, chainId: undefined, isAllowed: false },
  ])(
    '$symbol on $chainId with $allow and without $block: $isAllowed',
    ({ symbol, allow, block, chainId, isAllowed }) => {
      // An empty allow list lets USDC through, so in the fourth row the block list alone refuses
      // it. Without a chain id the answer is false, even with no lists at all.
      expect(isTokenAllowed(symbol, allow, block, chainId)).toBe(isAllowed);
    },
  );

  it.each([
    { remote: {}, local: '{"*":["*"]}', list: {} },
    { remote: '{"0x1":["DAI"]}', local: undefined, list: { '0x1': ['DAI'] } },
    { remote: '{"0x1":', local: '{"*":["*"]}', list: { '*': ['*'] } },
    { remote: { '0x1': 'DAI' }, local: 'no JSON', list: {} },
  ])('$remote, else $local, is $list', ({ remote, local, list }) => {
    // An empty remote object is a valid list and wins over the local one. Cut-off JSON falls
    // through to the local list, and if neither is valid the result is empty.
    expect(getWildcardTokenListFromConfig(remote, '', local)).toEqual(list);
  });
});
