/*
 * Defines the balance source policies, their routes and defaults, and the guards that check values
 * of unknown type against them. The policy type is derived from the list and `ROUTES` is a record
 * over that type, so a policy added to the list does not compile until it has a route.
 */
import type { BalanceSource } from '../types';

/** The source that is read first, and whether the other one is the fallback. */
export const BALANCE_SOURCE_POLICIES = [
  'rpc-with-api-fallback',
  'api-with-rpc-fallback',
  'rpc-only',
  'api-only',
] as const;
export type BalanceSourcePolicy = (typeof BALANCE_SOURCE_POLICIES)[number];

export const DEFAULT_BALANCE_SOURCE_POLICY: BalanceSourcePolicy = 'rpc-with-api-fallback';
export const DEFAULT_BALANCE_STALE_TIME = 30_000;

export const MONEY_ACCOUNT_BALANCE_STALETIME_FEATURE_FLAG_KEY = 'moneyAccountBalanceStaleTime';
export const MONEY_ACCOUNT_BALANCE_SOURCE_FEATURE_FLAG_KEY = 'moneyAccountBalanceSource';

const ROUTES: Record<BalanceSourcePolicy, { primary: BalanceSource; fallback?: BalanceSource }> = {
  'rpc-with-api-fallback': { primary: 'rpc', fallback: 'api' },
  'api-with-rpc-fallback': { primary: 'api', fallback: 'rpc' },
  'rpc-only': { primary: 'rpc' },
  'api-only': { primary: 'api' },
};

export const resolveBalanceRouting = (policy: BalanceSourcePolicy) => ROUTES[policy];

export const isBalanceSourcePolicy = (value: unknown): value is BalanceSourcePolicy =>
  BALANCE_SOURCE_POLICIES.some((policy) => policy === value);
/**
 * Zero passes. NaN, Infinity, negative numbers and strings such as '30000' do not, because
 * `Number.isFinite` converts nothing.
 */
export const isStaleTime = (value: unknown): value is number => Number.isFinite(value) && (value as number) >= 0;
