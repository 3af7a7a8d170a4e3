import { expect, it } from 'vitest';
import type { RootState } from '~/store/types';
import { isSubsidizedRoute, isTokenBlocked } from '~/util/pay';
import {
  getBlockedTokensForTransactionType,
  selectNembraPayFiatFlags,
  selectNembraPayTokensFlags,
  selectPayQuoteConfig,
  selectRelayFixedSpread,
} from './pay';

const withFlags = (remoteFeatureFlags: object) =>
  ({
    settings: { basicFunctionalityEnabled: true },
    engine: { backgroundState: { RemoteFeatureFlagController: { remoteFeatureFlags } } },
  }) as unknown as RootState;

const [TOKEN, OTHER] = ['0xAbc0000000000000000000000000000000000001', '0xAbc0000000000000000000000000000000000002'];

it('blocks tokens case-insensitively, and ignores the general list for a type with its own one', () => {
  const state = withFlags({
    confirmations_pay_tokens: {
      blockedTokens: { default: { '0xA': [TOKEN, 5] }, overrides: { perpsDeposit: { '0xa': [OTHER] } } },
    },
  });
  const { blockedTokens } = selectNembraPayTokensFlags(state);
  const isBlocked = (address: string, type?: string) =>
    isTokenBlocked(
      { address: address.toLowerCase(), chainId: 'eip155:10' },
      getBlockedTokensForTransactionType(blockedTokens, type),
    );
  expect([isBlocked(TOKEN), isBlocked(TOKEN, 'perpsDeposit'), isBlocked(OTHER, 'perpsDeposit')]).toEqual([
    true,
    false,
    true,
  ]);
});

it.each([
  undefined,
  null,
  'on',
  7,
  [],
  { default: 'on', blockedTokens: 3, enabledTransactionTypes: 'all', routes: {} },
])('ignores the malformed flag %j', (flag) => {
  const state = withFlags({
    confirmations_pay_tokens: flag,
    confirmations_pay_fiat: flag,
    confirmations_pay_post_quote: flag,
    confirmations_pay_relay_fixed_spread: flag,
  });
  expect(getBlockedTokensForTransactionType(selectNembraPayTokensFlags(state).blockedTokens, 'batch')).toEqual({});
  expect(selectNembraPayFiatFlags(state)).toEqual({ enabledTransactionTypes: [] });
  expect(selectPayQuoteConfig(state, undefined).enabled).toBeUndefined();
  expect(selectRelayFixedSpread(state)).toEqual([]);
});

it('finds a route without fees only in its own direction', () => {
  const [source, target] = [
    { address: TOKEN, chainId: '0x1' },
    { address: OTHER, chainId: '0x8f' },
  ];
  const routes = selectRelayFixedSpread(
    withFlags({ confirmations_pay_relay_fixed_spread: { routes: [{ source }, { source, target }] } }),
  );
  expect(isSubsidizedRoute(routes, { ...source, address: TOKEN.toLowerCase() }, target)).toBe(true);
  expect(isSubsidizedRoute(routes, target, source)).toBe(false);
});
