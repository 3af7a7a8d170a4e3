/*
 * Covers how the scopes of an account are matched with a requested chain, first for a single
 * request and then for lists of chains and sets of namespaces.
 */
import { expect, it } from 'vitest';
import { anyScopesMatch, EthScope, hasChainIdSupport, hasNamespaceSupport, SolScope } from './index';

// The second row asks for reference 0, which any EVM scope satisfies. The row with "no chain id"
// on both sides shows that equal strings match before anything is parsed.
it.each([
  { scopes: ['eip155:1'], requested: 'eip155:1', matches: true },
  { scopes: ['eip155:1'], requested: 'eip155:0', matches: true },
  { scopes: [EthScope.Eoa], requested: 'eip155:137', matches: true },
  { scopes: ['eip155:1'], requested: 'eip155:137', matches: false },
  { scopes: ['eip155:1', SolScope.Mainnet], requested: SolScope.Devnet, matches: false },
  { scopes: [], requested: 'eip155:1', matches: false },
  { scopes: ['no chain id'], requested: 'no chain id', matches: true },
  { scopes: ['eip155:1'], requested: 'no chain id', matches: false },
])('an account with $scopes for the requested $requested: $matches', ({ scopes, requested, matches }) => {
  expect(anyScopesMatch(scopes, requested)).toBe(matches);
});

it('finds support for chains and namespaces', () => {
  // One matching pair is enough: the Solana chain finds no scope here.
  expect(hasChainIdSupport([EthScope.Eoa], ['eip155:10', SolScope.Mainnet])).toBe(true);
  expect(hasChainIdSupport(undefined, ['eip155:1'])).toBe(false);
  expect(hasNamespaceSupport(['eip155:1'], new Set(['solana']))).toBe(false);
  // A scope without a colon counts as a namespace as a whole.
  expect(hasNamespaceSupport(['eip155'], new Set(['eip155']))).toBe(true);
  expect(hasNamespaceSupport([':1'], new Set(['']))).toBe(false);
});
