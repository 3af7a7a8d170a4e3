import type { BridgeAsset } from '@nembra/bridge-controller';
import {
  formatChainIdToCaip,
  formatChainIdToDec,
  getNativeAssetForChainId,
  isNonEvmChainId,
  ZERO_ADDRESS,
} from '@nembra/primitives';
import * as v from 'valibot';
import { foreignAssets } from '../../chain/foreignAssets';
import { hasSwapPools } from '../../chain/swapPlaces';
import { stablecoins, tokens } from '../../chain/tokens';
import type { Surroundings } from '../backend';
import { findIconUrl } from '../icons';
import { readInput } from '../readInput';
import { listAssets } from './ends';

const ChainIdsSchema = v.array(v.pipe(v.string(), v.regex(/^[a-z0-9]+:\w+$/)));
const PopularSchema = v.object({ chainIds: ChainIdsSchema, includeAssets: v.optional(v.array(v.string()), []) });
const SearchSchema = v.object({
  chainIds: ChainIdsSchema,
  query: v.string(),
  first: v.optional(v.number(), 25),
  after: v.optional(v.string()),
});

/** Tokens with deep pools. Being on a token list is not enough: known scam tokens are listed too. */
const POPULAR = [...Object.values(stablecoins), tokens.dollar, tokens.coin, foreignAssets.solanaDollar].map(
  ({ address }) => address.toLowerCase(),
);

/** Coins and popular tokens; the requested ones come first. */
export async function listPopularTokens(world: Surroundings, body: unknown): Promise<BridgeAsset[]> {
  const { chainIds, includeAssets } = readInput(PopularSchema, body);
  const listed = (await listAll(world, chainIds)).filter(
    ({ address }) => address === ZERO_ADDRESS || POPULAR.includes(address.toLowerCase()),
  );
  const isWanted = ({ assetId }: BridgeAsset) => includeAssets.includes(assetId);
  return [...listed.filter(isWanted), ...listed.filter((asset) => !isWanted(asset))];
}

/** Searches by part of a name or by a whole address. An address also finds unlisted tokens. */
export async function searchTokens(world: Surroundings, body: unknown) {
  const { chainIds, query, first, after } = readInput(SearchSchema, body);
  const sought = query.trim().toLowerCase();
  const found = (await listAll(world, chainIds)).filter(
    ({ address, name, symbol }) =>
      address.toLowerCase() === sought || `${name} ${symbol}`.toLowerCase().includes(sought),
  );
  const start = Number(after ?? 0);
  const end = start + first;
  return { data: found.slice(start, end), pageInfo: { hasNextPage: end < found.length, endCursor: String(end) } };
}

/** A chain without pools trades only its coin, so its node needn't be started. */
async function listAll(world: Surroundings, caipChainIds: string[]): Promise<BridgeAsset[]> {
  const lists = caipChainIds.map(async (caipChainId) => {
    const chainId = formatChainIdToDec(caipChainId);
    if (hasSwapPools(chainId) || isNonEvmChainId(caipChainId)) return listAssets(world, chainId);
    const { assetId, symbol, name, decimals } = getNativeAssetForChainId(formatChainIdToCaip(chainId));
    const iconUrl = findIconUrl(world, assetId) ?? null;
    return [{ address: ZERO_ADDRESS, assetId, symbol, name, decimals, chainId, iconUrl }];
  });
  return (await Promise.all(lists)).flat();
}
