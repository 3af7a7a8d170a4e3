import { API_PATHS } from '@nembra/api-platform-client';
import type { NativeAsset } from '@nembra/primitives';
import { readChainIndex } from '../../chain/ChainIndex';
import { findSymbol } from '../../chain/findSymbol';
import { foreignAssets } from '../../chain/foreignAssets';
import { judgedTokens } from '../../chain/judgedTokens';
import { mainNetworks } from '../../chain/networks';
import { type Backend, notFound, type Surroundings } from '../backend';
import { findIconUrl } from '../icons';
import { readList, route } from '../route';
import { findVerdict } from './verdicts';

type ListedToken = { address: string; assetId: string; symbol: string; name?: string };

/**
 * Knows the fungible tokens that are deployed on the main networks, and finds them by name or address. Only the starting
 * tokens stand on a list: one that is deployed later is a stranger's.
 */
export function createTokens(world: Surroundings) {
  const listDeployed = async (chainId: number) => {
    if (!mainNetworks.some((network) => network.chainId === chainId)) return [];
    const { tokens } = await readChainIndex(world, { chainId });
    return tokens.map((token) => {
      const assetId = `eip155:${chainId}/erc20:${token.address}`;
      const lists = findSymbol(assetId)
        ? { aggregators: ['Local'], occurrences: 3 }
        : { aggregators: [], occurrences: 0 };
      return { ...token, assetId, iconUrl: findIconUrl(world, assetId), ...lists, ...findStock(world.now(), assetId) };
    });
  };
  return {
    scenarios: {
      normal: answerFrom(listDeployed),
      empty: answerFrom(async () => []),
      wrong: answerFrom(async (chainId) => (await listDeployed(chainId)).map((token) => ({ ...token, decimals: -1 }))),
    },
  } satisfies Backend;
}

function answerFrom(list: (chainId: number) => Promise<ListedToken[]>) {
  const find = async (chainId: string | undefined, address: string | undefined) =>
    (await list(Number(chainId))).find((token) => token.address === address?.toLowerCase());
  /** Takes ids of chains or of assets. */
  const listAll = async (ids: string[]) => {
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
      const coins = mainNetworks.map(({ chainId, coinType, symbol }) => {
        return { assetId: `eip155:${chainId}/slip44:${coinType}`, symbol, name: COIN_NAMES[symbol], decimals: 18 };
      });
      const elsewhere = Object.values<NativeAsset>(foreignAssets);
      const others = [...coins, ...elsewhere].filter(({ assetId }) => assetIds.includes(assetId.toLowerCase()));
      const assets = [...known, ...others];
      const hasVerdicts = query.includeTokenSecurityData === 'true';
      return {
        body: hasVerdicts ? assets.map((asset) => ({ ...asset, securityData: findVerdict(asset.assetId) })) : assets,
      };
    },
    async search({ query }) {
      const text = query.query?.trim().toLowerCase() ?? '';
      const fits = ({ address, name, symbol }: ListedToken) =>
        address === text || `${name} ${symbol}`.toLowerCase().includes(text);
      return { body: (await listAll(readList(query.chainIds))).filter(fits) };
    },
  });
}

const COIN_NAMES: Readonly<Record<string, string>> = {
  ETH: 'Ethereum',
  POL: 'Polygon',
  SEI: 'Sei',
  MON: 'Monad',
  AVAX: 'Avalanche',
};

const DAY_MS = 86_400_000;

/** The stock's market is open around the clock. */
function findStock(now: number, assetId: string) {
  if (findSymbol(assetId) !== judgedTokens.stock.symbol) return undefined;
  const at = (time: number) => new Date(time).toISOString();
  const market = { nextOpen: at(now - DAY_MS), nextClose: at(now + DAY_MS) };
  return { aggregators: ['Ondo'], rwaData: { instrumentType: 'stock', market } };
}
