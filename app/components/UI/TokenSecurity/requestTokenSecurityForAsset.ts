import type { TokenAsset, TokenSecurityData } from '@nembra/api-platform-client';
import { HOUR } from '~/constants/time';
import { fetchTokenAssets } from './fetchTokenAssets';

type Batch = { assetIds: Set<string>; records: Promise<Map<string, TokenAsset>> };

/** A rating is fetched again only after this time. It stays cached for as long after its last use. */
export const TOKEN_VERDICT_LIFE_MS = 12 * HOUR;

export const tokenListSecurityBadgeKeys = {
  byAsset: (assetId: string) => ['tokenListSecurityBadge', assetId.toLowerCase()] as const,
};

const GATHER_MS = 20;
// Keeps the request's URL short enough for every server.
const MOST_IN_ONE = 50;

let gathering: Batch | undefined;

/** The token's security rating, or null. Requests made at the same time are sent as one. */
export async function requestTokenSecurityForAsset(assetId: string): Promise<TokenSecurityData | null> {
  return (await readTokenAsset(assetId))?.securityData ?? null;
}

/** The service's record of a token, including its security rating. */
export async function readTokenAsset(assetId: string): Promise<TokenAsset | null> {
  gathering ??= openBatch();
  const batch = gathering;
  batch.assetIds.add(assetId);
  if (batch.assetIds.size === MOST_IN_ONE) gathering = undefined;
  return (await batch.records).get(assetId.toLowerCase()) ?? null;
}

function openBatch(): Batch {
  const batch: Batch = { assetIds: new Set(), records: gather() };
  return batch;

  async function gather() {
    await new Promise((resolve) => setTimeout(resolve, GATHER_MS));
    if (gathering === batch) gathering = undefined;
    const records = await fetchTokenAssets([...batch.assetIds], { includeTokenSecurityData: true });
    return new Map(records.map((record) => [record.assetId.toLowerCase(), record]));
  }
}
