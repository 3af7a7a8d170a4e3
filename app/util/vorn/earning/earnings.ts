import {
  assertSessionContext,
  parseVornBalances,
  parseVornEarningsLedgerPage,
  parseVornEarningsSummary,
  parseVornTeam,
  VornApiError,
  type VornBalancesAnswer,
  type VornEarningsLedgerPage,
  type VornEarningsSummary,
  type VornPublicConfig,
  type VornTeam,
  type VornWalletSession,
} from '@nembra/vorn-protocol';
import type { VornRequestOptions } from '../api';
import { requestWorkflow } from '../workflow-requests';
import { isPageLength } from './staking';

const LEDGER_STATUSES = ['PENDING', 'FINALIZED', 'REVERSED'];

type LedgerQuery = { category?: string; assetId?: string; status?: string; cursor?: string; limit?: number };

export async function getVornEarningsSummary(
  config: VornPublicConfig,
  session: VornWalletSession,
  assetOrOptions: string | VornRequestOptions = 'VORN',
  givenOptions: VornRequestOptions = {},
): Promise<VornEarningsSummary> {
  requirePublicEarnings(config, session);
  const isAsset = typeof assetOrOptions === 'string';
  const valuationAsset = isAsset ? assetOrOptions.trim() : 'VORN';
  if (!valuationAsset) throw new VornApiError('Invalid VORN earnings valuationAsset');
  const path = `/api/v1/me/earnings/summary?valuationAsset=${encodeURIComponent(valuationAsset)}` as const;
  const options = isAsset ? givenOptions : assetOrOptions;
  const answer = await requestWorkflow(config, session, path, 'GET', undefined, options);
  return parseVornEarningsSummary(answer, config, session.wallet);
}

export async function getVornEarningsLedger(
  config: VornPublicConfig,
  session: VornWalletSession,
  { category, assetId, status, cursor, limit }: LedgerQuery = {},
  options: VornRequestOptions = {},
): Promise<VornEarningsLedgerPage> {
  requirePublicEarnings(config, session);
  const isValid =
    [category, assetId, cursor].every((text) => text === undefined || text.trim() !== '') &&
    (limit === undefined || isPageLength(limit)) &&
    (status === undefined || LEDGER_STATUSES.includes(status));
  if (!isValid) throw new VornApiError('Invalid VORN earnings ledger query');
  const query = [
    category && `category=${encodeURIComponent(category)}`,
    assetId && `assetId=${encodeURIComponent(assetId)}`,
    status && `status=${status}`,
    cursor && `cursor=${encodeURIComponent(cursor)}`,
    limit && `limit=${limit}`,
  ].filter(Boolean);
  const path = `/api/v1/me/earnings/ledger${query.length > 0 ? `?${query.join('&')}` : ''}` as const;
  return parseVornEarningsLedgerPage(await requestWorkflow(config, session, path, 'GET', undefined, options), config);
}

export async function getVornTeam(
  config: VornPublicConfig,
  session: VornWalletSession,
  options: VornRequestOptions = {},
): Promise<VornTeam> {
  return parseVornTeam(
    await requestWorkflow(config, session, '/api/v1/me/team', 'GET', undefined, options),
    session.wallet,
  );
}

export async function getVornApiBalances(
  config: VornPublicConfig,
  session: VornWalletSession,
  options: VornRequestOptions = {},
): Promise<VornBalancesAnswer> {
  return parseVornBalances(await requestWorkflow(config, session, '/api/v1/me/balances', 'GET', undefined, options));
}

function requirePublicEarnings(config: VornPublicConfig, session: VornWalletSession): void {
  if (config.accountingMode === 'PRIVATE_POINTS') {
    throw new VornApiError('Private points use the account ledger', 'PRIVATE_POINTS_MODE');
  }
  assertSessionContext(config, session);
}
