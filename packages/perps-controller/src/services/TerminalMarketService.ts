import { correctedNow, fetchAndRead, fetchJson, RequestTimeoutError } from '@nembra/controller-host';
import * as v from 'valibot';
import { PERPS_CONSTANTS, TERMINAL_API_CONFIG } from '../constants/perpsConfig';
import type { PerpsSnapshotRequest } from '../types/context';
import type { PerpsPlatformDependencies } from '../types/platform';
import type { PerpsMarketData, PerpsMarketInfo } from '../types/records';
import { ensureError } from '../utils/errors';
import { canonicalizeHyperLiquidDexes } from '../utils/marketPatterns';
import { writeMarketFigures } from '../utils/writeMarketFigures';
import {
  DEX_NAME,
  isMarketCategory,
  type TerminalListItem,
  TerminalListItemSchema,
  type TerminalSnapshotItem,
  TerminalSnapshotSchema,
} from './backEndSchemas';

/** The terminal's additions to a market of the exchange. */
export type PerpsMarketMetadata = Pick<
  PerpsMarketData,
  'description' | 'keywords' | 'tags' | 'categories' | 'marketType' | 'listedAt'
> & { name?: string };

type Infrastructure = Pick<PerpsPlatformDependencies, 'logger' | 'marketDataFormatters' | 'terminalApi'>;

/** Reads markets from the product's own back end, which is available before the exchange is connected. */
export class TerminalMarketService {
  readonly #infrastructure: Infrastructure;

  constructor(infrastructure: Infrastructure) {
    this.#infrastructure = infrastructure;
  }

  /** The markets of the requested DEXs, with prices that are valid until `sourceExpiresAt`. */
  async fetchGlobalSnapshot(request: PerpsSnapshotRequest): Promise<PerpsMarketData[]> {
    const { network, enabledDexes } = checkRequest(request);
    const url = this.#infrastructure.terminalApi?.globalSnapshotUrl;
    if (!url) throw new Error('Terminal global snapshot has no address');
    const options = { headers: { 'Content-Type': 'application/json' }, timeoutMs: TERMINAL_API_CONFIG.FetchTimeoutMs };
    const text = await fetchAndRead(url, options, readSnapshot).catch((error: unknown) => {
      throw error instanceof RequestTimeoutError ? new Error('Terminal global snapshot timed out') : error;
    });
    const snapshot = v.safeParse(TerminalSnapshotSchema, parseSnapshot(text));
    if (!snapshot.success) throw new Error('Terminal global snapshot failed schema validation');
    const { generatedAt, ttlMs, markets } = snapshot.output;
    // Each address serves one network, and its prices are wrong for the other.
    if (snapshot.output.network !== network) throw new Error('Terminal global snapshot network is unsupported');
    // On a phone with a slow clock, old prices would otherwise stay valid for too long.
    const sourceExpiresAt = Math.min(generatedAt, correctedNow()) + ttlMs;
    return markets
      .filter(({ dex }) => enabledDexes.includes(dex))
      .map((market) => this.#toMarketData(market, sourceExpiresAt));
  }

  /** The terminal's market descriptions. Invalid ones are left out and reported. */
  async fetchMarkets(): Promise<TerminalListItem[]> {
    const url = this.#infrastructure.terminalApi?.marketDataUrl;
    if (!url) return [];
    const items = await fetchJson(url, { timeoutMs: TERMINAL_API_CONFIG.FetchTimeoutMs });
    return this.validateItems(v.parse(v.array(v.unknown()), items));
  }

  validateItems(items: readonly unknown[]): TerminalListItem[] {
    return items.flatMap((item) => {
      const read = v.safeParse(TerminalListItemSchema, item);
      if (read.success) return [read.output];
      const name = 'TerminalMarketService.validateItems';
      const symbol = typeof item === 'object' && item !== null && 'symbol' in item ? item.symbol : undefined;
      this.#infrastructure.logger.error(ensureError('Terminal API item failed schema validation', name), {
        tags: { feature: PERPS_CONSTANTS.FeatureName, source: 'terminal-api' },
        context: { name, data: { symbol } },
      });
      return [];
    });
  }

  #toMarketData(item: TerminalSnapshotItem, sourceExpiresAt: number): PerpsMarketData {
    const isHip3 = item.dex !== 'main';
    const marketType = isMarketCategory(item.category) ? item.category : undefined;
    return {
      symbol: item.symbol,
      name: item.name ?? item.symbol,
      ...(item.description !== null && { description: item.description }),
      maxLeverage: `${item.maxLeverage}x`,
      ...writeMarketFigures(this.#infrastructure.marketDataFormatters, { ...item, price: item.markPrice }),
      fundingRate: item.funding,
      isHip3,
      ...(isHip3 && { marketSource: item.dex }),
      ...(marketType && { marketType }),
      ...(item.category && { categories: [item.category] }),
      isNewMarket: isHip3 && !marketType,
      ...(item.keywords && { keywords: item.keywords }),
      ...(item.tags && { tags: item.tags }),
      ...(item.listedAt !== null && { listedAt: item.listedAt }),
      ...(item.trend !== undefined && { trend: item.trend }),
      dataSource: 'terminal-global-snapshot-mark',
      sourceExpiresAt,
    };
  }
}

/** The markets' rules, for lists without prices. */
export function toMarketInfos(items: readonly TerminalListItem[]): PerpsMarketInfo[] {
  return items.map(({ symbol, onlyIsolated, isDelisted, minimumOrderSize, ...item }) => ({
    name: symbol,
    szDecimals: item.szDecimals ?? 0,
    maxLeverage: item.maxLeverage ?? 1,
    marginTableId: item.marginTableId ?? 0,
    ...(onlyIsolated && { onlyIsolated }),
    ...(isDelisted && { isDelisted }),
    ...(minimumOrderSize !== undefined && { minimumOrderSize }),
  }));
}

/** By symbol, with only the displayable fields. */
export function toMarketMetadata(items: readonly TerminalListItem[]): Map<string, PerpsMarketMetadata> {
  return new Map(
    items.map(({ symbol, name, description, keywords, tags, categories, marketType, listedAt }) => {
      const time = typeof listedAt === 'string' ? Date.parse(listedAt) : listedAt;
      const metadata: PerpsMarketMetadata = {
        ...(name && { name }),
        ...(description && { description }),
        ...(keywords?.length && { keywords }),
        ...(tags?.length && { tags }),
        ...(categories?.length && { categories }),
        ...(marketType && { marketType }),
        ...(Number.isFinite(time) && { listedAt: time }),
      };
      return [symbol, metadata];
    }),
  );
}

function checkRequest({ provider, network, enabledDexes }: PerpsSnapshotRequest): PerpsSnapshotRequest {
  const refuse = (reason: string): never => {
    throw new Error(`Terminal global snapshot ${reason}`);
  };
  if (provider !== 'hyperliquid') refuse('provider is unsupported');
  if (network !== 'mainnet' && network !== 'testnet') refuse('network is unsupported');
  if (!Array.isArray(enabledDexes) || enabledDexes.length === 0) refuse('requires at least one DEX');
  if (!enabledDexes.every((dex) => typeof dex === 'string' && DEX_NAME.test(dex))) refuse('contains an invalid DEX');
  if (new Set(enabledDexes).size < enabledDexes.length) refuse('contains duplicate DEXes');
  if (!enabledDexes.includes('main')) refuse('requires the main DEX');
  return { provider, network, enabledDexes: canonicalizeHyperLiquidDexes(enabledDexes) };
}

async function readSnapshot(response: Response): Promise<string> {
  const { MaxPayloadBytes } = TERMINAL_API_CONFIG;
  const tooLarge = new Error('Terminal global snapshot payload exceeds 1 MiB');
  if (!response.ok) {
    throw new Error(`Terminal global snapshot returned ${response.status}: ${response.statusText}`);
  }
  const declared = response.headers.get('content-length') ?? '';
  if (/^\d+$/.test(declared) && Number(declared) > MaxPayloadBytes) throw tooLarge;
  const text = await response.text();
  if (new TextEncoder().encode(text).length > MaxPayloadBytes) throw tooLarge;
  return text;
}

function parseSnapshot(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    throw new Error('Terminal global snapshot returned invalid JSON');
  }
}
