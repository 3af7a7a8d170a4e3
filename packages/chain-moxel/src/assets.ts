/*
 * Turns asset ids into records, display text, prices and market data for a chain. Asset lookups go
 * through one module-wide cache, and what it lacks comes from the chain itself. Listing, names and
 * decimals come from the token service, asked in batches; prices and history come from the price
 * service. The conversion and market answers share one helper that groups pairs by unit and hands
 * back those with a usable price. Ids without an answer are left out of results instead of raising
 * an error, except where a single asset is requested.
 */
import {
  type CaipAssetType,
  cleanLabel,
  fromTokenMinimalUnit,
  getFigureLocale,
  toBatches,
  withDecimalMark,
} from '@nembra/primitives';
import { getServices, request } from './ask';
import { say } from './texts';
import { type Asset, type Chain, Refusal } from './types';

const cached = new Map<string, Asset>();

/** Returns the assets that the chain knows. Each is fetched only once. */
export async function findAssets(chain: Chain, ids: readonly CaipAssetType[]): Promise<Asset[]> {
  // The coin is stored before the filter below runs, so its id never reaches `fetchAssets`.
  cached.set(chain.coin.id, chain.coin);
  const missing = ids.filter((id) => !cached.has(id) && id.startsWith(`${chain.scope}/`));
  // The cache is filled only after the chain has answered. An id that the chain leaves out stays
  // uncached and is requested again next time.
  if (missing.length > 0) for (const asset of await chain.fetchAssets(missing)) cached.set(asset.id, asset);
  // Keeps the order and duplicates of `ids` but drops unknown ones, so the result can be shorter:
  // match by id, not by index.
  return ids.flatMap((id) => cached.get(id) ?? []);
}

export async function getAsset(chain: Chain, id: CaipAssetType = chain.coin.id): Promise<Asset> {
  const [asset] = await findAssets(chain, [id]);
  if (!asset) throw new Refusal('invalid', say('unknownAsset', { chain: chain.name }));
  return asset;
}

type Known = {
  assetId: string;
  symbol?: string;
  name?: string;
  decimals?: number;
  aggregators?: unknown[];
  occurrences?: number;
};

/** The ids are part of the URL, whose length is limited. */
const MOST_IDS_IN_ONE = 50;

async function askTokenService(ids: readonly string[]): Promise<Map<string, Known>> {
  if (ids.length === 0) return new Map();
  const { tokensUrl } = await getServices();
  // Without these parameters the service omits the lists, and every token would seem unlisted.
  const lists = { includeAggregators: 'true', includeOccurrences: 'true' };
  const ask = (some: string[]) =>
    request<Known[]>(`${tokensUrl}/v3/assets?${new URLSearchParams({ assetIds: some.join(','), ...lists })}`);
  // The batches run in parallel, and one that fails rejects the whole lookup.
  const found = await Promise.all(toBatches(ids, MOST_IDS_IN_ONE).map(ask));
  // Keys are lower-case because the service may spell an id differently. Callers must look up in
  // lower case, and they return the id as they received it.
  return new Map(found.flat().map((one) => [one.assetId.toLowerCase(), one]));
}

/** The tokens that are on a token list. Any other token may use a false name. */
export async function findListed(ids: readonly string[]): Promise<Set<string>> {
  const known = await askTokenService(ids);
  // The default covers a token that the service does not know. Zero occurrences with an empty
  // aggregator list also counts as unlisted.
  const isListed = ({ aggregators, occurrences }: Partial<Known> = {}) => Boolean(occurrences || aggregators?.length);
  return new Set(ids.filter((id) => isListed(known.get(id.toLowerCase()))));
}

/** The token service's names, by asset id, for chains that store none themselves. */
export async function fetchTokenNames(ids: readonly string[]): Promise<Map<string, { symbol: string; name: string }>> {
  const byId = await askTokenService(ids);
  return new Map(
    ids.flatMap((id) => {
      // A missing name falls back to the symbol; without a symbol the token is omitted.
      const { symbol = '', name = symbol } = byId.get(id.toLowerCase()) ?? {};
      return symbol ? [[id, { symbol: cleanLabel(symbol), name: cleanLabel(name) }]] : [];
    }),
  );
}

/** The token service's decimals, by asset id. */
export async function fetchTokenDecimals(ids: readonly string[]): Promise<Map<string, number>> {
  const byId = await askTokenService(ids);
  return new Map(
    ids.flatMap((id) => {
      const { decimals } = byId.get(id.toLowerCase()) ?? {};
      // Tests for an integer, not for truth, because 0 decimals is valid.
      return Number.isInteger(decimals) ? [[id, decimals!]] : [];
    }),
  );
}

export const toText = ({ decimals }: Asset, amount: bigint) => fromTokenMinimalUnit(amount, decimals);
/** An amount in the user's number format. */
export const toFigure = (asset: Asset, amount: bigint) => withDecimalMark(getFigureLocale(), toText(asset, amount));
export const describe = (asset: Asset, amount: bigint) => `${toFigure(asset, amount)} ${asset.symbol}`;
/**
 * Uses the plain text, not the user's number format, so the decimal mark does not depend on the
 * locale.
 */
export const toAmount = (asset: Asset, amount: bigint) => ({
  fungible: true as const,
  type: asset.id,
  unit: asset.symbol,
  amount: toText(asset, amount),
});

/** "swift:0/iso4217:USD" becomes "usd". Coins keep the price service's ids. */
const toCurrency = (unit: string) => unit.slice(unit.lastIndexOf(':') + 1).toLowerCase();

type SpotPrice = { price?: number; [figure: string]: number | string | undefined } | null;

export async function fetchPrices(ids: readonly string[], currency: string): Promise<Record<string, SpotPrice>> {
  if (ids.length === 0) return {};
  const { pricesUrl } = await getServices();
  const query = new URLSearchParams({
    assetIds: ids.join(','),
    vsCurrency: toCurrency(currency),
    includeMarketData: 'true',
  });
  const prices = await request<Record<string, SpotPrice>>(`${pricesUrl}/v3/spot-prices?${query}`);
  // Removes null entries and prices that are missing, not finite or negative. An id that remains
  // therefore has a usable price, which may be 0.
  const usable = Object.entries(prices).filter(([, value]) => Number.isFinite(value?.price) && value!.price! >= 0);
  return Object.fromEntries(usable);
}

/** The tokens that have a price. None if the prices cannot be fetched. */
export async function findPriced(ids: readonly CaipAssetType[]): Promise<Set<string>> {
  const prices = await fetchPrices(ids, 'usd').catch(() => ({}));
  return new Set(Object.keys(prices));
}

const VALID_MS = 5 * 60_000;

export async function convertAssets({ conversions }: { conversions: { from: string; to: string }[] }) {
  const conversionRates: Record<string, Record<string, object>> = {};
  await forEachUnit(
    conversions.map(({ from, to }) => ({ asset: from, unit: to })),
    (asset, unit, { price }) => {
      // Taken when the price is handled, so the five minutes of validity start after the answer.
      const conversionTime = Date.now();
      // An asset may be requested in several units, so rates already stored for it must survive.
      conversionRates[asset] ??= {};
      conversionRates[asset][unit] = {
        rate: toPlainText(price!),
        conversionTime,
        expirationTime: conversionTime + VALID_MS,
      };
    },
  );
  return { conversionRates };
}

const FIGURES = ['marketCap', 'totalVolume', 'circulatingSupply', 'allTimeHigh', 'allTimeLow'] as const;
const CHANGES = {
  PT1H: 'pricePercentChange1h',
  P1D: 'pricePercentChange1d',
  P7D: 'pricePercentChange7d',
  P14D: 'pricePercentChange14d',
  P30D: 'pricePercentChange30d',
  P200D: 'pricePercentChange200d',
  P1Y: 'pricePercentChange1y',
} as const;

export async function describeMarkets({ assets }: { assets: { asset: string; unit: string }[] }) {
  const marketData: Record<string, Record<string, object>> = {};
  await forEachUnit(assets, (asset, unit, figures) => {
    // Figures that the service omits are left out. Those present become text, while the percentage
    // changes below stay numbers.
    const known = FIGURES.filter((name) => Number.isFinite(figures[name]));
    const changes = Object.entries(CHANGES).filter(([, name]) => Number.isFinite(figures[name]));
    marketData[asset] ??= {};
    marketData[asset][unit] = {
      fungible: true,
      ...Object.fromEntries(known.map((name) => [name, toPlainText(figures[name] as number)])),
      ...(changes.length > 0 && {
        pricePercentChange: Object.fromEntries(changes.map(([span, name]) => [span, figures[name]])),
      }),
    };
  });
  return { marketData };
}

const SPANS = { P1D: '1d', P7D: '7d', P1M: '1m', P3M: '3m', P1Y: '1y' } as const;

export async function fetchHistory({ from, to }: { from: string; to: string }) {
  const { pricesUrl } = await getServices();
  // Makes one request per span; if one fails, the whole history is rejected.
  const read = async ([span, timePeriod]: string[]) => {
    const query = new URLSearchParams({ vsCurrency: toCurrency(to), timePeriod: timePeriod! });
    const url = `${pricesUrl}/v3/historical-prices/${from}?${query}`;
    const { prices } = await request<{ prices: [number, number][] }>(url);
    return [span, prices.map(([time, price]) => [time, toPlainText(price)])];
  };
  // Read before the requests, so slow answers shorten the validity instead of making old prices
  // look newer.
  const updateTime = Date.now();
  const intervals = Object.fromEntries(await Promise.all(Object.entries(SPANS).map(read)));
  return { historicalPrice: { intervals, updateTime, expirationTime: updateTime + VALID_MS } };
}

export async function lookUpAssets(chain: Chain, { assets }: { assets: CaipAssetType[] }) {
  const found = await findAssets(chain, assets);
  const toRecord = ({ id, name, symbol, decimals }: Asset) => [
    id,
    { fungible: true, name, symbol, units: [{ name, symbol, decimals }] },
  ];
  return { assets: Object.fromEntries(found.map(toRecord)) };
}

async function forEachUnit(
  pairs: { asset: string; unit: string }[],
  use: (asset: string, unit: string, price: NonNullable<SpotPrice>) => void,
): Promise<void> {
  // One request per distinct unit: the pairs A/usd, B/usd and A/eur lead to one for A and B in usd
  // and one for A in eur.
  const units = [...new Set(pairs.map(({ unit }) => unit))];
  await Promise.all(
    units.map(async (unit) => {
      const ids = pairs.flatMap((pair) => (pair.unit === unit ? pair.asset : []));
      const prices = await fetchPrices(ids, unit);
      // Skips ids without a usable price. Units finish in no fixed order, so `use` must not rely
      // on the order of `pairs`.
      for (const id of ids) if (prices[id]) use(id, unit, prices[id]);
    }),
  );
}

/** Writes the number without an exponent. */
function toPlainText(value: number): string {
  // JavaScript writes 0.00000015 as "1.5e-7". `toFixed(20)` gives "0.00000015000000000000", and
  // cutting the trailing zeros leaves "0.00000015". Text without an exponent is returned as it is,
  // so 100 keeps its zeros.
  const text = `${value}`;
  return /e/.test(text) ? value.toFixed(20).replace(/\.?0+$/, '') : text;
}
