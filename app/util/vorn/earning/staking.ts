/*
 * Requests staking pools, a wallet's staking summary and its staking records, and parses each
 * answer before returning it. The pools come from a public path without a session, while the other
 * requests go through `requestWorkflow` with the wallet's session. Records arrive in pages: one
 * function fetches a single page, and another follows the cursors until the list ends.
 */
import {
  parseVornStakingPools,
  parseVornStakingRecordsPage,
  parseVornStakingSummary,
  VornApiError,
  type VornPublicConfig,
  type VornStakingPool,
  type VornStakingRecord,
  type VornStakingRecordStatus,
  type VornStakingRecordsPage,
  type VornStakingSummary,
  type VornWalletSession,
} from '@nembra/vorn-protocol';
import { fetchVornData, type VornRequestOptions } from '../api';
import { requestWorkflow } from '../workflow-requests';

const LONGEST_PAGE = 100;
const MOST_PAGES = 100;

type RecordsQuery = { status?: VornStakingRecordStatus; cursor?: string; limit?: number };

export async function getVornStakingPools(
  config: VornPublicConfig,
  options: VornRequestOptions = {},
): Promise<{ items: VornStakingPool[] }> {
  return parseVornStakingPools(await fetchVornData('/api/v1/public/staking-pools', {}, options), config);
}

export async function getVornStakingSummary(
  config: VornPublicConfig,
  session: VornWalletSession,
  poolId: string,
  options: VornRequestOptions = {},
): Promise<VornStakingSummary> {
  const path = `/api/v1/me/staking/summary?poolId=${encodeURIComponent(poolId)}` as const;
  return parseVornStakingSummary(await requestWorkflow(config, session, path, 'GET', undefined, options), config);
}

export async function getVornStakingRecords(
  config: VornPublicConfig,
  session: VornWalletSession,
  { status, cursor, limit }: RecordsQuery = {},
  options: VornRequestOptions = {},
): Promise<VornStakingRecordsPage> {
  // Checked before any request. A limit of 0 and a blank cursor are refused here, so the filter
  // below drops only fields that were not given.
  const isValid =
    (status === undefined || status === 'ACTIVE' || status === 'EXITED') &&
    (cursor === undefined || cursor.trim() !== '') &&
    (limit === undefined || isPageLength(limit));
  if (!isValid) throw new VornApiError('Invalid VORN staking records query');
  // With the status "ACTIVE" and a limit of 100 the query becomes "?status=ACTIVE&limit=100".
  const query = [
    status && `status=${status}`,
    cursor && `cursor=${encodeURIComponent(cursor)}`,
    limit && `limit=${limit}`,
  ].filter(Boolean);
  const path = `/api/v1/me/staking/records${query.length > 0 ? `?${query.join('&')}` : ''}` as const;
  return parseVornStakingRecordsPage(await requestWorkflow(config, session, path, 'GET', undefined, options));
}

/** Loads all pages of the pool's records with this status. */
export async function getAllVornStakingRecords(
  config: VornPublicConfig,
  session: VornWalletSession,
  poolId: string,
  status: VornStakingRecordStatus,
  options: VornRequestOptions = {},
): Promise<VornStakingRecord[]> {
  const records: VornStakingRecord[] = [];
  const seen = new Set<string>();
  let cursor: string | undefined;
  for (;;) {
    const page = await getVornStakingRecords(config, session, { status, cursor, limit: LONGEST_PAGE }, options);
    // The query names no pool, so the pool is compared here. One record of another pool or status
    // fails the whole load, and no partial list is returned.
    if (page.items.some((record) => record.poolId !== poolId || record.status !== status)) {
      throw new VornApiError('VORN staking record context does not match request');
    }
    records.push(...page.items);
    if (!page.hasMore || !page.nextCursor) return records;
    // A cursor seen before would lead back to pages already loaded, duplicating records in an
    // endless loop.
    if (seen.has(page.nextCursor)) throw new VornApiError('VORN staking records cursor repeated');
    seen.add(page.nextCursor);
    // Limit the pages: an endless list would fill the phone's memory.
    if (seen.size >= MOST_PAGES) throw new VornApiError('VORN staking records do not end');
    cursor = page.nextCursor;
  }
}

/**
 * Whole numbers from 1 to 100 pass; 0, 2.5 and NaN do not.
 */
export const isPageLength = (limit: number) => Number.isSafeInteger(limit) && limit >= 1 && limit <= LONGEST_PAGE;
