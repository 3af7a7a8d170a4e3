/*
 * Asks the bridge service for tokens, either the popular ones or one page of a search. Both calls
 * go through `post`, which adds the client headers and hands down the `signal`. The answer arrives
 * untyped and is parsed with valibot before it is returned, so one that does not fit the schema
 * rejects.
 */
import { type BridgeAsset, BridgeAssetSchema, getClientHeaders } from '@nembra/bridge-controller';
import { fetchJson } from '@nembra/controller-host';
import { usableEntries } from '@nembra/primitives';
import * as v from 'valibot';
import { appInfo } from '~/platform/app-info';
import { buildSettings } from '~/platform/build-settings';

type Ask = { chainIds: readonly string[]; signal?: AbortSignal };

/**
 * Loose objects let extra fields pass. A cursor may be missing or null, but one of more than 500
 * characters fails the parse.
 */
const PageSchema = v.looseObject({
  data: usableEntries(BridgeAssetSchema),
  pageInfo: v.looseObject({ hasNextPage: v.boolean(), endCursor: v.nullish(v.pipe(v.string(), v.maxLength(500))) }),
});

const PAGE_SIZE = 25;

/** Returns the most traded tokens of some chains, which are given as CAIP-2 ids. */
export async function fetchPopularBridgeTokens({
  chainIds,
  includeAssets,
  signal,
}: Ask & { includeAssets?: readonly string[] }): Promise<BridgeAsset[]> {
  // `JSON.stringify` drops undefined values, so without `includeAssets` the field is not sent.
  const answer = await post('/getTokens/popular', { chainIds, includeAssets }, signal);
  return v.parse(usableEntries(BridgeAssetSchema), answer);
}

export type BridgeTokenPage = { tokens: BridgeAsset[]; next: string | undefined };

/** Searches tokens by a part of their name or by their full address, one page at a time. */
export async function searchBridgeTokens({
  chainIds,
  query,
  after,
  signal,
}: Ask & { query: string; after?: string }): Promise<BridgeTokenPage> {
  const answer = await post('/getTokens/search', { chainIds, query, after, first: PAGE_SIZE }, signal);
  const { data, pageInfo } = v.parse(PageSchema, answer);
  // There is a next page only if both parts agree: `hasNextPage: true` with the cursor 'abc' gives
  // 'abc', while false, or a null cursor, gives undefined.
  return { tokens: data, next: (pageInfo.hasNextPage && pageInfo.endCursor) || undefined };
}

function post(path: string, body: object, signal: AbortSignal | undefined): Promise<unknown> {
  const headers = getClientHeaders({ clientId: buildSettings.swapsClientId, clientVersion: appInfo.version });
  return fetchJson(`${buildSettings.bridgeUrl}${path}`, {
    method: 'POST',
    headers: { ...headers, 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
    signal,
  });
}
