import { isObject } from '@nembra/primitives';
import { listStablecoins } from '@nembra/transaction-pay-controller';
import { createSelector } from 'reselect';
import { KUSD_TOKEN_ADDRESS_BY_CHAIN } from '~/constants/kusd';
import type { RootState } from '~/store/types';
import { isText, readTokensByChain, type SubsidizedRoutes, type TokensByChain } from '~/util/pay';
import { selectRemoteFeatureFlags } from './index';

export const STABLE_TOKENS_FLAG = 'stableTokens';

/** A flag with a default value and overrides for transaction types: `{ default: ..., overrides: { [type]: ... } }`. */
type ByTransactionType = { default?: unknown; overrides?: Record<string, unknown> };
export type PayConfig = { enabled?: unknown };

const NO_CONFIG: PayConfig = Object.freeze({});

/** The section of the pay-with sheet that is selected by default, by transaction type. */
export const selectNembraPayFlags = createSelector([selectRemoteFeatureFlags], ({ confirmations_pay }) => ({
  defaultPaySelectedSection: readTexts(isObject(confirmations_pay) && confirmations_pay.defaultPaySelectedSection),
}));

/** Whether the relay can publish transactions for accounts without native coins. */
export const selectIsRelayExecuteEnabled = (state: RootState): boolean => selectRelay(state).executeEnabled === true;

/** Whether the relay can pay for a transaction. It can unless the flags say otherwise. */
export const selectIsRelayEnabled = (state: RootState): boolean => selectRelay(state).enabled !== false;

function selectRelay(state: RootState): Record<string, unknown> {
  const { confirmations_pay: pay } = selectRemoteFeatureFlags(state);
  const relay = isObject(pay) && isObject(pay.payStrategies) && pay.payStrategies.relay;
  return isObject(relay) ? relay : {};
}

/** Holds `confirmations_pay_tokens.blockedTokens`. Read it with `getBlockedTokensForTransactionType`. */
export const selectNembraPayTokensFlags = createSelector(
  [selectRemoteFeatureFlags],
  ({ confirmations_pay_tokens }) => ({
    blockedTokens: isObject(confirmations_pay_tokens) ? confirmations_pay_tokens.blockedTokens : undefined,
  }),
);

/** The tokens that cannot pay for a transaction type. A type with its own list ignores the general one. */
export function getBlockedTokensForTransactionType(blockedTokens: unknown, type: string | undefined): TokensByChain {
  return readTokensByChain(findConfig(blockedTokens, type));
}

export const selectNembraPayFiatFlags = createSelector([selectRemoteFeatureFlags], ({ confirmations_pay_fiat }) => {
  const types = isObject(confirmations_pay_fiat) ? confirmations_pay_fiat.enabledTransactionTypes : undefined;
  return { enabledTransactionTypes: Array.isArray(types) ? types.filter(isText) : [] };
});

/** Whether hardware accounts can pay with another token. */
export const selectPayHardwareConfig = (state: RootState, type: string | undefined) =>
  selectConfig(state, 'confirmations_pay_hardware', type);

/** Whether a withdrawal can be paid out in another token. */
export const selectPayQuoteConfig = (state: RootState, postQuoteType: string | undefined) =>
  selectConfig(state, 'confirmations_pay_post_quote', postQuoteType);

export const selectPrefilledAmountConfig = (state: RootState, key: string | undefined) =>
  selectConfig(state, 'confirmations_pay_prefilled_amount', key);

/** The routes on which the relay takes no fee from the user. */
export const selectRelayFixedSpread = createSelector(
  [selectRemoteFeatureFlags],
  ({ confirmations_pay_relay_fixed_spread }): SubsidizedRoutes => {
    const routes = isObject(confirmations_pay_relay_fixed_spread) && confirmations_pay_relay_fixed_spread.routes;
    return Array.isArray(routes) ? routes.filter(isRoute) : [];
  },
);

const DEFAULT_STABLECOINS = listStablecoins(KUSD_TOKEN_ADDRESS_BY_CHAIN);

/** The tokens that are valued at one US dollar, by chain. */
export const selectStablecoins = createSelector(
  [(state: RootState) => selectRemoteFeatureFlags(state)[STABLE_TOKENS_FLAG]],
  (flag): TokensByChain => (isObject(flag) && !Array.isArray(flag) ? readTokensByChain(flag) : DEFAULT_STABLECOINS),
);

function selectConfig(state: RootState, flag: string, type: string | undefined): PayConfig {
  const config = findConfig(selectRemoteFeatureFlags(state)[flag], type);
  return isObject(config) ? config : NO_CONFIG;
}

function findConfig(flag: unknown, type: string | undefined): unknown {
  if (!isObject(flag)) return undefined;
  const { default: usual, overrides } = flag as ByTransactionType;
  return type !== undefined && isObject(overrides) && Object.hasOwn(overrides, type) ? overrides[type] : usual;
}

const readTexts = (value: unknown): Record<string, string> =>
  isObject(value)
    ? Object.fromEntries(Object.entries(value).filter((entry): entry is [string, string] => isText(entry[1])))
    : {};

const isRoute = (route: unknown): route is SubsidizedRoutes[number] =>
  isObject(route) && isToken(route.source) && isToken(route.target);
const isToken = (token: unknown) => isObject(token) && isText(token.address) && isText(token.chainId);
