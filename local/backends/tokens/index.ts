/*
 * Answers the token API's routes for lists, metadata, search, assets and trending. Tokens come
 * from an index of each local chain, get a normalised address, an asset id and list data, and are
 * joined by a fixed set of coins where a route isn't limited to contracts. One builder makes the
 * routes for every scenario; the scenarios differ in the list and trending functions they pass to
 * it. Trending alone uses the starting tokens and so doesn't read the chains.
 */
import { API_PATHS } from '@nembra/api-platform-client';
import { getNativeAssetForChainId, type NativeAsset } from '@nembra/primitives';
import { readChainIndex } from '../../chain/ChainIndex';
import { findSymbol } from '../../chain/findSymbol';
import { foreignAssets } from '../../chain/foreignAssets';
import { judgedTokens } from '../../chain/judgedTokens';
import { mainNetworks } from '../../chain/networks';
import { startingTokens } from '../../chain/startingState';
import { type Backend, notFound, type Surroundings } from '../backend';
import { findIconUrl } from '../icons';
import { createPrices } from '../prices';
import { type Route, readList, route } from '../route';
import { type RankedAsset, rankTrending } from './rankTrending';
import { findVerdict } from './verdicts';

const LISTED = { aggregators: ['Local'], occurrences: 3 };

type ListedToken = RankedAsset & { address: string };

/**
 * The token API: finds fungible tokens of the main networks by name or address. Only the local chains' first tokens
 * are on a token list; tokens deployed later are unverified.
 */
export function createTokens(world: Surroundings) {
  const { marketOf } = world.use(createPrices);
  const describe = <Token extends { address: string }>(chainId: number, token: Token) => {
    // Lower case is a rule that the lookups rely on: they lower the requested address or asset id
    // and compare it exactly.
    const address = token.address.toLowerCase();
    const assetId = `eip155:${chainId}/erc20:${address}`;
    const lists = findSymbol(assetId) ? LISTED : { aggregators: [], occurrences: 0 };
    const iconUrl = findIconUrl(world, assetId);
    // The order of the spreads matters: stock data comes last, so its `aggregators` replaces the
    // one from `lists`.
    return { ...token, address, assetId, iconUrl, ...lists, ...findStock(world.now(), assetId) };
  };
  const listDeployed = async (chainId: number) => {
    // Other chain ids, including NaN from an unreadable one, give an empty list without reading an
    // index.
    if (!mainNetworks.some((network) => network.chainId === chainId)) return [];
    const { tokens } = await readChainIndex(world, { chainId });
    return tokens.map((token) => describe(chainId, token));
  };
  /** Ranks listed tokens only, so that no chain has to be read. */
  const rank: Route = ({ query }) => {
    const tokens = mainNetworks.flatMap(({ chainId }) =>
      startingTokens(chainId).map((token) => describe(chainId, token)),
    );
    const chainIds = readList(query.chainIds);
    return { body: rankTrending([...COINS, ...tokens].filter(isOnOneOf(chainIds)), query, marketOf) };
  };
  return {
    scenarios: {
      normal: answerFrom(listDeployed, rank),
      empty: answerFrom(
        async () => [],
        () => ({ body: [] }),
      ),
      wrong: answerFrom(
        async (chainId) => (await listDeployed(chainId)).map((token) => ({ ...token, decimals: -1 })),
        () => ({ body: [{ assetId: 'coin', price: 'a lot' }, null] }),
      ),
    },
  } satisfies Backend;
}

function answerFrom(list: (chainId: number) => Promise<ListedToken[]>, v3Trending: Route) {
  // A request without an address finds nothing, since no token's address is undefined.
  const find = async (chainId: string | undefined, address: string | undefined) =>
    (await list(Number(chainId))).find((token) => token.address === address?.toLowerCase());
  /** Lists tokens by chain ids or asset ids. */
  const listAll = async (ids: string[]) => {
    // Takes the chain number from either form: `eip155:1` and `eip155:1/erc20:0x…` both give 1.
    // The set makes sure each chain is read once. Ids of other kinds become NaN, for which
    // `listDeployed` returns nothing.
    const chainIds = new Set(ids.map((id) => Number(/^eip155:(\d+)/.exec(id)?.[1])));
    return (await Promise.all([...chainIds].map(list))).flat();
  };
  return route(API_PATHS.token, {
    tokenList: async ({ values: [chainId] }) => ({ body: await list(Number(chainId)) }),
    async v1Metadata({ values: [chainId], query }) {
      const token = await find(chainId, query.address);
      return token ? { body: token } : notFound;
    },
    async tokenDescription({ values: [chainId], query }) {
      const token = await find(chainId, query.address);
      return token ? { body: { description: `${token.name} is a token of the local chain.` } } : notFound;
    },
    async v3Assets({ query }) {
      const assetIds = readList(query.assetIds?.toLowerCase());
      const known = (await listAll(assetIds)).filter(({ assetId }) => assetIds.includes(assetId));
      // Ids of other chains may contain capitals. They are lowered only for the comparison and
      // returned as they are.
      const others = COINS.filter(({ assetId }) => assetIds.includes(assetId.toLowerCase()));
      const assets = [...known, ...others];
      const hasVerdicts = query.includeTokenSecurityData === 'true';
      return {
        body: hasVerdicts ? assets.map((asset) => ({ ...asset, securityData: findVerdict(asset.assetId) })) : assets,
      };
    },
    v3Trending,
    async search({ query }) {
      const text = query.query?.trim().toLowerCase() ?? '';
      const chainIds = readList(query.chainIds);
      // An address must match in full, while names and symbols match in part. Both are joined into
      // one text, so "coin gld" finds a token named Gold Coin with the symbol GLD.
      const fits = ({ address, name, symbol }: RankedAsset & { address?: string }) =>
        address === text || `${name} ${symbol}`.toLowerCase().includes(text);
      // `listAll` accepts bare chain ids as well, because it reads only the start of each id.
      return { body: [...COINS.filter(isOnOneOf(chainIds)), ...(await listAll(chainIds))].filter(fits) };
    },
  });
}

/** Assets without an EVM contract: coins, and tokens of the other chains. */
const COINS: readonly RankedAsset[] = [
  ...mainNetworks.map(({ chainId }) => getNativeAssetForChainId(chainId)),
  ...Object.values<NativeAsset>(foreignAssets).map((asset) => ({ ...asset, ...LISTED })),
];

/**
 * Cuts the asset id at its slash to get the chain: `eip155:1/erc20:0x…` belongs to `eip155:1`.
 */
const isOnOneOf =
  (chainIds: readonly string[]) =>
  ({ assetId }: Pick<RankedAsset, 'assetId'>) =>
    chainIds.includes(assetId.slice(0, assetId.indexOf('/')));

const DAY_MS = 86_400_000;
const STOCKS: ReadonlySet<string | undefined> = new Set(
  [judgedTokens.stock, judgedTokens.robotics, judgedTokens.energy].map(({ symbol }) => symbol),
);

/** Trading data of a tokenised stock. Its market is always open. */
function findStock(now: number, assetId: string) {
  // Spreading undefined adds nothing, so ordinary tokens carry no stock fields.
  if (!STOCKS.has(findSymbol(assetId))) return undefined;
  const at = (time: number) => new Date(time).toISOString();
  // The last opening lies a day back and the closing a day ahead of the current time, so the
  // present is between them at each request.
  const market = { nextOpen: at(now - DAY_MS), nextClose: at(now + DAY_MS) };
  return { aggregators: ['Ondo'], rwaData: { instrumentType: 'stock', market } };
}
