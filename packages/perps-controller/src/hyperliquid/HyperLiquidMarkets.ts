import { correctedNow } from '@nembra/controller-host';
import type {
  AllMidsResponse,
  InfoClient,
  MetaAndAssetCtxsResponse,
  MetaResponse,
  PerpDexsResponse,
  SpotMetaResponse,
} from '@nktkas/hyperliquid';
import { PERPS_ERROR_CODES } from '../constants/errorCodes';
import { HIP3_FEE_CONFIG, USDC_SYMBOL } from '../constants/hyperLiquidConfig';
import type { PerpsMarketDataFormatters } from '../types/platform';
import type { PerpsMarketReadParams } from '../types/provider';
import type { PerpsMarketData, PerpsMarketInfo } from '../types/records';
import { ensureError, perpsError } from '../utils/errors';
import { type CompiledMarketPattern, compileMarketPattern, shouldIncludeMarket } from '../utils/marketPatterns';
import { clonePerpsMarketData } from '../utils/markets';
import { writeMarketFigures } from '../utils/writeMarketFigures';
import { adaptMarketFromSDK, buildAssetMapping, parseAssetName } from './adapters';
import type { HyperLiquidSubscriptionService } from './HyperLiquidSubscriptionService';
import type { Reports } from './reports';

const HOUR_MS = 3_600_000;

type Dex = string | null;
type AssetContexts = MetaAndAssetCtxsResponse[1];

export type Hip3Options = { hip3Enabled: boolean; allowlistMarkets: string[]; blocklistMarkets: string[] };

export type DexMarketDataResult = {
  dex: Dex;
  meta: MetaResponse | null;
  assetCtxs: AssetContexts;
  allMids: AllMidsResponse;
  success: boolean;
  failedStep?: 'metaAndAssetCtxs' | 'allMids';
  errorMessage?: string;
};

type Options = {
  reports: Reports;
  formatters: PerpsMarketDataFormatters;
  feeds: HyperLiquidSubscriptionService;
  hip3: Hip3Options;
  /** Uses the socket while it is open, unless HTTP is requested. */
  getInfo(options?: { useHttp?: boolean }): Promise<InfoClient>;
  /** A read client that needs no wallet. */
  createStandaloneInfo(): InfoClient;
};

/** Reads the exchange's DEXs, markets and prices, and the asset id under which each market is ordered. */
export class HyperLiquidMarkets {
  readonly #options: Options;
  readonly #reports: Reports;
  readonly #compiledAllowlist: CompiledMarketPattern[];
  readonly #compiledBlocklist: CompiledMarketPattern[];
  readonly #coinToAssetId = new Map<string, number>();
  readonly #dexInfoCache = new Map<string, MetaResponse>();
  readonly #running = new Map<string, Promise<unknown>>();
  #generation = 0;
  #spotInfoCache: SpotMetaResponse | undefined;
  #perpDexsCache: { raw: PerpDexsResponse; validated: Dex[]; timestamp: number } | undefined;
  #pendingValidatedDexs: Promise<Dex[]> | undefined;
  #freshMarketData:
    | { data: PerpsMarketData[]; timestamp: number; contributingDexs: string[]; failedDexs: string[] }
    | undefined;

  constructor(options: Options) {
    this.#options = options;
    this.#reports = options.reports;
    this.#compiledAllowlist = this.#compilePatternsSafely(options.hip3.allowlistMarkets, 'allowlistMarkets');
    this.#compiledBlocklist = this.#compilePatternsSafely(options.hip3.blocklistMarkets, 'blocklistMarkets');
  }

  /** The DEXs that the last market data came from, and those that did not answer. */
  get freshMarketData() {
    return this.#freshMarketData;
  }

  /** The other network uses other asset ids for the same names. */
  clear(): void {
    this.#generation++;
    this.#coinToAssetId.clear();
    this.#dexInfoCache.clear();
    this.#running.clear();
    this.#spotInfoCache = undefined;
    this.#perpDexsCache = undefined;
    this.#pendingValidatedDexs = undefined;
    this.#freshMarketData = undefined;
  }

  /** The DEXs to read from, null for the main one, which comes first. On failure only the main one. */
  async getValidatedDexs(): Promise<Dex[]> {
    if (!this.#options.hip3.hip3Enabled) return [null];
    if (this.#perpDexsCache) return this.#perpDexsCache.validated;
    if (this.#pendingValidatedDexs) {
      this.#reports.log('[getValidatedDexs] Reusing pending promise for perpDexs fetch');
      return this.#pendingValidatedDexs;
    }
    const pending = this.#fetchValidatedDexs().finally(() => {
      if (this.#pendingValidatedDexs === pending) this.#pendingValidatedDexs = undefined;
    });
    this.#pendingValidatedDexs = pending;
    return pending;
  }

  /** Whether `getValidatedDexs` returns all DEXs. */
  get knowsAllDexs(): boolean {
    return !this.#options.hip3.hip3Enabled || this.#perpDexsCache !== undefined;
  }

  /** Rejects answers that arrive after a switch to the other network. */
  async #ask<Answer>(
    request: (info: InfoClient) => Promise<Answer>,
    info?: InfoClient | Promise<InfoClient>,
  ): Promise<Answer> {
    const generation = this.#generation;
    const answer = await request(await (info ?? this.#options.getInfo()));
    if (generation !== this.#generation) throw perpsError(PERPS_ERROR_CODES.CLIENT_REINITIALIZING);
    return answer;
  }

  /** Callers share a running request, since the exchange limits how much is read in a minute. */
  #share<Answer>(key: string, request: () => Promise<Answer>): Promise<Answer> {
    const running = this.#running.get(key) as Promise<Answer> | undefined;
    if (running) return running;
    const started = request().finally(() => {
      if (this.#running.get(key) === started) this.#running.delete(key);
    });
    this.#running.set(key, started);
    return started;
  }

  async #fetchValidatedDexs(): Promise<Dex[]> {
    try {
      const { validated } = this.#updatePerpDexs(await this.#ask((info) => info.perpDexs()));
      const dexs = validated.slice(1);
      const text = 'HyperLiquidProvider: Available DEXs (market filtering applied at data layer)';
      this.#reports.log(text, { count: dexs.length, dexs });
      return validated;
    } catch (error) {
      const text = '[fetchValidatedDexsInternal] perpDexs() call failed, falling back to main DEX';
      this.#reports.log(text, { error: ensureError(error).message });
      return [null];
    }
  }

  async getStandaloneValidatedDexs(): Promise<Dex[]> {
    if (!this.#options.hip3.hip3Enabled) return [null];
    if (this.#perpDexsCache) return this.#perpDexsCache.validated;
    try {
      const raw = await this.#ask((info) => info.perpDexs(), this.#options.createStandaloneInfo());
      return this.#updatePerpDexs(raw).validated;
    } catch (error) {
      const text = 'HyperLiquidProvider: standalone perpDexs() failed, falling back to main DEX only';
      this.#reports.log(text, { error: ensureError(error).message });
      return [null];
    }
  }

  /** All DEX names on the exchange, whether the app uses them or not; '' is the main DEX. */
  async getAvailableDexs(): Promise<string[]> {
    try {
      const info = await this.#options.getInfo();
      return (await info.perpDexs()).map((dex) => dex?.name ?? '');
    } catch (error) {
      this.#reports.error(error, 'getAvailableDexs', { action: 'fetch_available_dexs' });
      throw error;
    }
  }

  /** The DEXs with their deployers' fees, which change, so the cache is only valid for some minutes. */
  async getCachedPerpDexs(): Promise<PerpDexsResponse> {
    const cached = this.#perpDexsCache;
    const ageMs = Date.now() - (cached?.timestamp ?? 0);
    if (cached && ageMs >= 0 && ageMs < HIP3_FEE_CONFIG.PerpDexsCacheTtlMs) {
      const data = { ageSeconds: Math.floor(ageMs / 1_000), count: cached.raw.length };
      this.#reports.log('[getCachedPerpDexs] Using cached perpDexs data', data);
      return cached.raw;
    }
    const { raw } = this.#updatePerpDexs(await this.#ask((info) => info.perpDexs()));
    const dexs = raw.flatMap((dex) => (dex ? { name: dex.name, deployerFeeScale: dex.deployerFeeScale } : []));
    this.#reports.log('[getCachedPerpDexs] Fetched and cached perpDexs data', dexs);
    return raw;
  }

  #updatePerpDexs(raw: PerpDexsResponse) {
    const validated: Dex[] = [null, ...raw.flatMap((dex) => dex?.name ?? [])];
    this.#perpDexsCache = { raw, validated, timestamp: Date.now() };
    return this.#perpDexsCache;
  }

  /** The market rules of one DEX. */
  async getCachedMeta({ dexName, skipCache }: { dexName: Dex; skipCache?: boolean }): Promise<MetaResponse> {
    if (skipCache) return this.#fetchMeta(dexName);
    const key = dexName ?? '';
    return this.#dexInfoCache.get(key) ?? this.#share(`meta|${key}`, () => this.#fetchMeta(dexName));
  }

  async #fetchMeta(dexName: Dex): Promise<MetaResponse> {
    const meta = await this.#ask((info) => info.meta(ofDex(dexName)), this.#options.getInfo({ useHttp: true }));
    await this.#noteMeta(dexName, meta);
    this.#reports.log('[getCachedMeta] Fetched and cached meta response', {
      dex: labelOf(dexName),
      universeSize: meta.universe.length,
    });
    return meta;
  }

  async #noteMeta(dex: Dex, meta: MetaResponse): Promise<void> {
    this.#dexInfoCache.set(dex ?? '', meta);
    this.#options.feeds.setDexMetaCache(dex ?? '', meta);
    await this.#backfillAssetMapForDex(dex, meta);
  }

  async #getCachedSpotMeta(): Promise<SpotMetaResponse> {
    return this.#spotInfoCache ?? this.#share('spotMeta', () => this.#fetchSpotMeta());
  }

  async #fetchSpotMeta(): Promise<SpotMetaResponse> {
    const spotMeta = await this.#ask((info) => info.spotMeta(), this.#options.getInfo({ useHttp: true }));
    this.#spotInfoCache = spotMeta;
    const data = { tokens: spotMeta.tokens.length, universe: spotMeta.universe.length };
    this.#reports.log('[getCachedSpotMeta] Fetched and cached spotMeta', data);
    return spotMeta;
  }

  /** Whether the DEX's asset ids could be calculated. That needs its index in the exchange's list. */
  async #backfillAssetMapForDex(dex: Dex, meta: MetaResponse): Promise<boolean> {
    const generation = this.#generation;
    if (dex !== null && !this.#perpDexsCache) await this.getValidatedDexs();
    if (generation !== this.#generation) return false;
    const perpDexIndex = dex === null ? 0 : (this.#perpDexsCache?.raw.findIndex((entry) => entry?.name === dex) ?? -1);
    if (perpDexIndex === -1) {
      this.#reports.log('[backfillAssetMapForDex] Could not find perpDexIndex for DEX', { dex });
      return false;
    }
    const { symbolToAssetId } = buildAssetMapping({ metaUniverse: meta.universe, dex, perpDexIndex });
    for (const [symbol, assetId] of symbolToAssetId) this.#coinToAssetId.set(symbol, assetId);
    const data = { dex: labelOf(dex), count: symbolToAssetId.size, total: this.#coinToAssetId.size };
    this.#reports.log('[backfillAssetMapForDex] Rebuilt asset mapping for DEX', data);
    return symbolToAssetId.size > 0;
  }

  /** Returns whether every DEX could be mapped. */
  async buildAssetMapping(): Promise<boolean> {
    const { hip3 } = this.#options;
    this.#reports.log('HyperLiquidProvider: Building asset mapping', hip3);
    const dexs = await this.getValidatedDexs();
    const read = await Promise.allSettled(dexs.map((dexName) => this.getCachedMeta({ dexName })));
    const [main] = read;
    // The other DEXs are mapped when they are first traded on.
    if (main?.status === 'rejected') throw main.reason;
    return this.knowsAllDexs && read.every(({ status }) => status === 'fulfilled');
  }

  /** The asset id under which a market is ordered. */
  async getAssetIdWithRepair(symbol: string): Promise<number> {
    const known = this.#coinToAssetId.get(symbol);
    if (known !== undefined) return known;
    const { dex } = parseAssetName(symbol);
    const meta = await this.getCachedMeta({ dexName: dex });
    const isListed = meta.universe.some(({ name }) => name === symbol);
    if (isListed) await this.#backfillAssetMapForDex(dex, meta);
    const repaired = this.#coinToAssetId.get(symbol);
    if (repaired !== undefined) return repaired;
    const firstKeys = [...this.#coinToAssetId.keys()].slice(0, 20);
    const data = { symbol, dex: labelOf(dex), mapSize: this.#coinToAssetId.size, isListed, firstKeys };
    this.#reports.log('Asset ID lookup failed', data);
    throw new Error(`Asset ID not found for ${symbol}`);
  }

  /** The id of USDC in transfers between DEXs. */
  async getUsdcTokenId(): Promise<string> {
    const { tokens } = await this.#getCachedSpotMeta();
    const token = tokens.find(({ name }) => name === USDC_SYMBOL);
    if (!token) throw new Error('USDC token not found in spot metadata');
    return `${USDC_SYMBOL}:${token.tokenId}`;
  }

  async isUsdcCollateralDex(dexName: Dex): Promise<boolean> {
    if (dexName === null) return true;
    const [meta, { tokens }] = await Promise.all([this.getCachedMeta({ dexName }), this.#getCachedSpotMeta()]);
    return tokens.find(({ index }) => index === meta.collateralToken)?.name === USDC_SYMBOL;
  }

  async getMarkets({ standalone, symbols, dex, ...options }: PerpsMarketReadParams = {}): Promise<PerpsMarketInfo[]> {
    const readAll = () => (standalone ? this.getStandaloneValidatedDexs() : this.getValidatedDexs());
    const dexs = dex === undefined ? await readAll() : [dex || null];
    const read = await Promise.allSettled(dexs.map((one) => this.#fetchMarketsForDex({ dex: one, ...options })));
    const [first] = read;
    if (first?.status === 'rejected') throw first.reason;
    const markets = read.flatMap((result) => (result.status === 'fulfilled' ? result.value : []));
    return symbols ? markets.filter(({ name }) => symbols.includes(name)) : markets;
  }

  async #fetchMarketsForDex({
    dex,
    skipFilters = false,
    skipCache = false,
  }: {
    dex: Dex;
    skipFilters?: boolean;
    skipCache?: boolean;
  }): Promise<PerpsMarketInfo[]> {
    const meta = await this.getCachedMeta({ dexName: dex, skipCache });
    if (!skipFilters && !(await this.isUsdcCollateralDex(dex))) {
      const text = 'HyperLiquidProvider: Filtering out non-USDC-collateral HIP-3 DEX from market discovery';
      this.#reports.log(text, { dex });
      return [];
    }
    const isWanted = ({ name }: { name: string }) => name !== '' && (skipFilters || this.isIncluded(name, dex));
    const markets = meta.universe.filter(isWanted).map(adaptMarketFromSDK);
    const data = { dex: labelOf(dex), count: markets.length, skipFilters, skipCache };
    this.#reports.log('HyperLiquidProvider: Fetched markets for DEX', data);
    return markets;
  }

  isIncluded(symbol: string, dex: Dex): boolean {
    const { hip3Enabled } = this.#options.hip3;
    return shouldIncludeMarket(symbol, dex, hip3Enabled, this.#compiledAllowlist, this.#compiledBlocklist);
  }

  /** All markets with their prices, as rows. Fails when the main DEX does not answer. */
  async getMarketDataWithPrices({ standalone, symbols }: PerpsMarketReadParams = {}): Promise<PerpsMarketData[]> {
    const dexs = standalone ? await this.getStandaloneValidatedDexs() : await this.getValidatedDexs();
    const info = standalone ? this.#options.createStandaloneInfo() : await this.#options.getInfo();
    const results = await Promise.all(dexs.map((dex) => this.#fetchSingleDexFresh(info, dex)));
    const [main] = results;
    if (!main?.success) throw new Error(main?.errorMessage ?? 'The exchange gave no markets');
    const offered = await this.#excludeNonUsdcCollateralResults(results);
    const rows = this.#cacheFreshMarketDataSnapshot(
      offered.flatMap((result) => this.#writeRows(result)),
      offered,
    );
    return symbols ? rows.filter(({ symbol }) => symbols.includes(symbol)) : rows;
  }

  async #fetchSingleDexFresh(info: InfoClient, dex: Dex): Promise<DexMarketDataResult> {
    const fail = (failedStep: DexMarketDataResult['failedStep'], error: unknown) => ({
      failedStep,
      errorMessage: ensureError(error).message,
    });
    try {
      const [meta, assetCtxs] = await this.#ask(() => info.metaAndAssetCtxs(ofDex(dex)), info);
      await this.#noteMeta(dex, meta);
      this.#options.feeds.setDexAssetCtxsCache(dex ?? '', assetCtxs);
      const known = this.#options.feeds.getLastAllMidsSnapshot(dex ?? '');
      const [mids] = await Promise.allSettled([known ?? info.allMids(ofDex(dex))]);
      const allMids = mids.status === 'fulfilled' ? mids.value : {};
      const failure = mids.status === 'rejected' ? fail('allMids', mids.reason) : {};
      return { dex, meta, assetCtxs, allMids, success: true, ...failure };
    } catch (error) {
      return { dex, meta: null, assetCtxs: [], allMids: {}, success: false, ...fail('metaAndAssetCtxs', error) };
    }
  }

  #excludeNonUsdcCollateralResults(results: readonly DexMarketDataResult[]): Promise<DexMarketDataResult[]> {
    return Promise.all(
      results.map(async (result) => {
        const { dex, success } = result;
        if (dex === null || !success) return result;
        const isUsdc = await this.isUsdcCollateralDex(dex).catch((error) => {
          const text = 'HyperLiquidProvider: Failed to check collateral type for HIP-3 DEX; excluding from market data';
          this.#reports.log(text, { dex, error: ensureError(error).message });
          return false;
        });
        if (isUsdc) return result;
        this.#reports.log('HyperLiquidProvider: Excluding non-USDC-collateral HIP-3 DEX from market data', { dex });
        return { ...result, meta: null, assetCtxs: [], allMids: {}, success: false };
      }),
    );
  }

  #writeRows({ dex, meta, assetCtxs, allMids }: DexMarketDataResult): PerpsMarketData[] {
    const nextFundingTime = (Math.floor(correctedNow() / HOUR_MS) + 1) * HOUR_MS;
    return (meta?.universe ?? []).flatMap((market, index) => {
      // Matched before filtering: a context has the index of its market.
      const context = assetCtxs[index];
      if (!context || market.isDelisted || !this.isIncluded(market.name, dex)) return [];
      const price = Number(allMids[market.name] ?? context.midPx ?? context.markPx);
      const before = Number(context.prevDayPx);
      const change = before > 0 ? { change24h: price - before, changePercent24h: (price / before - 1) * 100 } : {};
      const openInterest = Number(context.openInterest) * Number(context.markPx);
      const volume24h = Number(context.dayNtlVlm);
      return {
        symbol: market.name,
        name: market.name,
        maxLeverage: `${market.maxLeverage}x`,
        szDecimals: market.szDecimals,
        ...writeMarketFigures(this.#options.formatters, { price, ...change, volume24h, openInterest }),
        fundingRate: Number(context.funding),
        nextFundingTime,
        fundingIntervalHours: 1,
        isHip3: dex !== null,
        // The exchange has no categories. Once the terminal adds one, the market no longer counts as new.
        isNewMarket: dex !== null,
        ...(dex !== null && { marketSource: dex }),
      };
    });
  }

  #cacheFreshMarketDataSnapshot(
    rows: readonly PerpsMarketData[],
    results: readonly DexMarketDataResult[],
  ): PerpsMarketData[] {
    const data = rows.map((row) => ({ ...row, isStale: false }));
    const namesOf = (success: boolean) =>
      results.filter((result) => result.success === success).map(({ dex }) => labelOf(dex));
    this.#freshMarketData = {
      data: clonePerpsMarketData(data),
      timestamp: Date.now(),
      contributingDexs: namesOf(true),
      failedDexs: namesOf(false),
    };
    return data;
  }

  /** The rules and current price of one market. */
  async getAssetInfo(symbol: string): Promise<{ assetInfo: MetaResponse['universe'][number]; currentPrice: number }> {
    const { dex } = parseAssetName(symbol);
    const meta = await this.getCachedMeta({ dexName: dex });
    const assetInfo = meta.universe.find(({ name }) => name === symbol);
    if (!assetInfo) throw new Error(`Asset ${symbol} not found in ${labelOf(dex)} DEX universe`);
    return { assetInfo, currentPrice: await this.getOrFetchPrice(symbol) };
  }

  async getOrFetchPrice(symbol: string): Promise<number> {
    const cached = Number(this.#options.feeds.getCachedPrice(symbol));
    if (cached > 0 && Number.isFinite(cached)) return cached;
    this.#reports.log('Price cache miss for getOrFetchPrice, falling back to REST allMids', { symbol });
    const ask = ofDex(parseAssetName(symbol).dex);
    const mids = await this.#ask((info) => info.allMids(ask), this.#options.getInfo({ useHttp: true }));
    const price = Number(mids[symbol] ?? '0');
    if (!(price > 0 && Number.isFinite(price))) throw new Error(`Invalid price for ${symbol}: ${price}`);
    return price;
  }

  #compilePatternsSafely(patterns: readonly string[], listName: string): CompiledMarketPattern[] {
    return patterns.flatMap((pattern) => {
      try {
        return { pattern, matcher: compileMarketPattern(pattern) };
      } catch (error) {
        this.#reports.error(error, 'compilePatternsSafely', { listName, pattern });
        return [];
      }
    });
  }
}

/** The DEX parameter of a request: empty for the main DEX. */
export const ofDex = (dex: Dex): { dex?: string } => (dex ? { dex } : {});

const labelOf = (dex: Dex): string => dex ?? 'main';
