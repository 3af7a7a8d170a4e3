import {
  isVornAddress,
  parseVornDailyPoolAccount,
  parseVornDailyPoolConfig,
  parseVornDailyPoolRecordsPage,
  VornApiError,
  type VornDailyPoolAccount,
  type VornDailyPoolConfig,
  type VornDailyPoolRecordsPage,
  type VornDailyPoolScope,
  type VornPublicConfig,
  type VornWalletSession,
} from '@nembra/vorn-protocol';
import { fetchVornData, readVornApiData, requestVornApi, type VornRequestOptions } from '../api';

const NOT_FOUND = 404;

/** Undefined if the programme has no daily pool. */
export async function getVornDailyPoolConfig(
  publicConfig: VornPublicConfig,
  options: VornRequestOptions = {},
): Promise<VornDailyPoolConfig | undefined> {
  if (publicConfig.accountingMode === 'PRIVATE_POINTS') return undefined;
  const init = { method: 'GET', headers: { Accept: 'application/json' } } as const;
  const response = await requestVornApi('/api/v1/public/daily-pool', init, options);
  if (response.status === NOT_FOUND) return undefined;
  return parseVornDailyPoolConfig(readVornApiData(response), publicConfig);
}

export async function getVornDailyPoolAccount(
  pool: VornDailyPoolConfig,
  session: VornWalletSession,
  options: VornRequestOptions = {},
): Promise<VornDailyPoolAccount> {
  const { accessToken: token, wallet } = requirePoolSession(pool, session, pool.newBusinessOnly);
  const answer = await fetchVornData('/api/v1/me/daily-pool/account', { token }, options);
  return parseVornDailyPoolAccount(answer, pool, wallet);
}

export async function getVornDailyPoolRecordsPage(
  scope: VornDailyPoolScope,
  session: VornWalletSession,
  { cursor }: { cursor?: string },
  options: VornRequestOptions = {},
): Promise<VornDailyPoolRecordsPage> {
  const { accessToken: token } = requirePoolSession(scope, session);
  const path = `/api/v1/me/daily-pool/records${cursor ? `?cursor=${encodeURIComponent(cursor)}` : ''}` as const;
  return parseVornDailyPoolRecordsPage(await fetchVornData(path, { token }, options), scope);
}

function requirePoolSession({ chainId }: VornDailyPoolScope, session: VornWalletSession, hasAccounts = true) {
  const { accessToken, tokenType, wallet } = session;
  const isFit = session.chainId === chainId && tokenType === 'Bearer' && accessToken && hasAccounts;
  if (!isFit || !isVornAddress(wallet)) throw new VornApiError('Daily pool account session does not match scope');
  return session;
}
