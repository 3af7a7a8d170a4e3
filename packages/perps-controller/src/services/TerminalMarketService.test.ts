import { controlWorld, type LocalWorld, startLocalWorld } from 'local-world';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import type { PerpsSnapshotRequest } from '../types/context';
import { formatPerpsFiat, PRICE_RANGES_UNIVERSAL, type PriceRange } from '../utils/formatters';
import type { TerminalListItem } from './backEndSchemas';
import { TerminalMarketService, toMarketInfos, toMarketMetadata } from './TerminalMarketService';

let world: LocalWorld;
beforeAll(async () => {
  world = await startLocalWorld();
});
afterAll(() => world.stop());
afterEach(() => vi.unstubAllGlobals());

function createService() {
  const logger = { error: vi.fn() };
  const marketDataFormatters = {
    formatPerpsFiat: (value: number | string, options?: { ranges?: unknown }) =>
      formatPerpsFiat(value, { ranges: options?.ranges as PriceRange[] }),
    priceRangesUniversal: PRICE_RANGES_UNIVERSAL,
    formatVolume: (value: number | string) => `$${value}`,
    formatPercentage: (value: number) => `${value.toFixed(2)}%`,
  };
  const base = `${world.url}/perps-terminal`;
  const terminalApi = { globalSnapshotUrl: `${base}/v2/perpetuals`, marketDataUrl: `${base}/v1/perpetuals` };
  return { logger, service: new TerminalMarketService({ logger, marketDataFormatters, terminalApi }) };
}

const request: PerpsSnapshotRequest = { provider: 'hyperliquid', network: 'mainnet', enabledDexes: ['main', 'xyz'] };

it('lists the markets of the requested DEXs, with prices that expire', async () => {
  const { service } = createService();
  const rows = await service.fetchGlobalSnapshot(request);
  const find = (sought: string) => rows.find(({ symbol }) => symbol === sought);
  expect(find('ETH')).toMatchObject({ price: '$2,500', maxLeverage: '25x', isHip3: false, isNewMarket: false });
  expect(find('ETH')).not.toHaveProperty('marketSource');
  expect(find('xyz:GOLD')).toMatchObject({ isHip3: true, marketSource: 'xyz', marketType: 'commodity' });
  expect(rows.some(({ symbol }) => symbol.startsWith('alt:'))).toBe(false);
  expect(rows[0]?.sourceExpiresAt).toBeGreaterThan(Date.now());
  await controlWorld(world.url).setScenario('perps-terminal', 'stale');
  expect((await service.fetchGlobalSnapshot(request))[0]?.sourceExpiresAt).toBeLessThan(Date.now());
  await controlWorld(world.url).setScenario('perps-terminal', 'normal');
  await expect(service.fetchGlobalSnapshot({ ...request, network: 'testnet' })).rejects.toThrow(
    'network is unsupported',
  );
});

it.each([
  { enabledDexes: ['xyz'], reason: 'requires the main DEX' },
  { enabledDexes: ['main', 'main'], reason: 'contains duplicate DEXes' },
  { enabledDexes: [], reason: 'requires at least one DEX' },
  { enabledDexes: ['main', 'X Y'], reason: 'contains an invalid DEX' },
])('sends no request for the invalid list $enabledDexes', async ({ enabledDexes, reason }) => {
  const fetched = vi.fn();
  vi.stubGlobal('fetch', fetched);
  await expect(createService().service.fetchGlobalSnapshot({ ...request, enabledDexes })).rejects.toThrow(reason);
  expect(fetched).not.toHaveBeenCalled();
});

it('keeps a market with an incomplete description, or with a category unknown to this version', async () => {
  const figures = { markPrice: 1, change24h: 0, changePercent24h: 0, volume24h: 1, openInterest: 1, funding: 0 };
  const market = { ...figures, symbol: 'xyz:MOON', description: '', maxLeverage: 3, dex: 'xyz', category: 'moon' };
  const snapshot = { network: 'mainnet', generatedAt: Date.now(), ttlMs: 60_000, markets: [market] };
  vi.stubGlobal('fetch', async () => Response.json(snapshot));
  const [row] = await createService().service.fetchGlobalSnapshot(request);
  expect(row).toMatchObject({ symbol: 'xyz:MOON', name: 'xyz:MOON', categories: ['moon'], isNewMarket: true });
  expect(row).not.toHaveProperty('marketType');
});

it("keeps a market's whole description", async () => {
  const description = 'A coin with a long history. '.repeat(20).trim();
  const figures = { markPrice: 1, change24h: 0, changePercent24h: 0, volume24h: 1, openInterest: 1, funding: 0 };
  const market = { ...figures, symbol: 'NOVA', description, maxLeverage: 3, dex: 'main' };
  const snapshot = { network: 'mainnet', generatedAt: Date.now(), ttlMs: 60_000, markets: [market] };
  vi.stubGlobal('fetch', async () => Response.json(snapshot));
  const { service } = createService();
  expect(await service.fetchGlobalSnapshot(request)).toMatchObject([{ description }]);
  expect(service.validateItems([market])).toMatchObject([{ description }]);
});

it('reads figures that are written as strings', async () => {
  const figures = { markPrice: '0.5', change24h: '-0.1', volume24h: '12', openInterest: '3', funding: '0.0001' };
  const market = { ...figures, symbol: 'NOVA', changePercent24h: -16.7, maxLeverage: 3, dex: 'main' };
  const unreadable = { ...market, symbol: 'ODD', markPrice: 'soon' };
  const snapshot = { network: 'mainnet', generatedAt: Date.now(), ttlMs: 60_000, markets: [market, unreadable] };
  vi.stubGlobal('fetch', async () => Response.json(snapshot));
  const rows = await createService().service.fetchGlobalSnapshot(request);
  expect(rows).toMatchObject([
    { symbol: 'NOVA', price: '$0.5', change24h: '-$0.1', volume: '$12', fundingRate: 0.0001 },
  ]);
});

const MIB = 1_048_576;
it.each([
  {
    name: 'says that it is too long',
    body: '{}',
    headers: { 'content-length': `${MIB + 1}` },
    reason: 'exceeds 1 MiB',
  },
  // Half as many characters as bytes.
  { name: 'is too long', body: `"${'é'.repeat(MIB / 2)}"`, reason: 'exceeds 1 MiB' },
  { name: 'just fits', body: `"${'a'.repeat(MIB - 2)}"`, reason: 'failed schema validation' },
  { name: 'is no JSON', body: 'oops', reason: 'returned invalid JSON' },
  { name: 'is an error', body: '', status: 503, reason: 'returned 503: Busy' },
])('refuses an answer that $name', async ({ body, headers, status, reason }) => {
  vi.stubGlobal('fetch', async () => new Response(body, { headers, status, statusText: 'Busy' }));
  await expect(createService().service.fetchGlobalSnapshot(request)).rejects.toThrow(reason);
});

it('uses the valid fields of each description', async () => {
  const { service, logger } = createService();
  const items = await service.fetchMarkets();
  expect(toMarketInfos(items)).toContainEqual(
    expect.objectContaining({ name: 'NOVA', onlyIsolated: true, szDecimals: 1 }),
  );

  const odd = service.validateItems([
    { symbol: 'A', onlyIsolated: 'yes', listedAt: '2026-01-02', keywords: [], marketType: 'moon' },
    { symbol: 'B', listedAt: 'soon', name: 'Bee' },
    { symbol: '' },
  ]) satisfies TerminalListItem[];
  expect(logger.error).toHaveBeenCalledOnce();
  expect(toMarketInfos(odd)[0]).toEqual({ name: 'A', szDecimals: 0, maxLeverage: 1, marginTableId: 0 });
  expect(Object.fromEntries(toMarketMetadata(odd))).toEqual({
    A: { listedAt: Date.UTC(2026, 0, 2) },
    B: { name: 'Bee' },
  });
});
