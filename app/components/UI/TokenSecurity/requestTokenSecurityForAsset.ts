import type { TokenAsset, TokenSecurityData } from '@nembra/api-platform-client';
import { HOUR } from '~/constants/time';
import { fetchTokenAssets } from './fetchTokenAssets';

type Batch = { assetIds: Set<string>; records: Promise<Map<string, TokenAsset>> };

/** A verdict is not asked for again within this time, and kept as long after its last reader. */
export const TOKEN_VERDICT_LIFE_MS = 12 * HOUR;

export const tokenListSecurityBadgeKeys = {
  byAsset: (assetId: string) => ['tokenListSecurityBadge', assetId.toLowerCase()] as const,
};

const GATHER_MS = 20;
// Keeps the address of a request short enough for every server.
const MOST_IN_ONE = 50;

let gathering: Batch | undefined;

/** The verdict on a token; null where there is none. All that is asked for at once goes out as one request. */
export async function requestTokenSecurityForAsset(assetId: string): Promise<TokenSecurityData | null> {
  return (await readTokenAsset(assetId))?.securityData ?? null;
}

/** The service's record of a token, its verdict included. */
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
