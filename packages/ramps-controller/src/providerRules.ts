import type { RampsProvider, RampsQuote, RampsQuotesResponse } from './catalogue';

const NATIVE = 'native';
const PHONE_BROWSER = 'IN_APP_OS_BROWSER';

export function isNativeProvider(provider: Pick<RampsProvider, 'type'> | null | undefined): boolean {
  return provider?.type === NATIVE;
}

export function providerServesAsset(provider: RampsProvider | null | undefined, assetId: string): boolean {
  const wanted = assetId.toLowerCase();
  return Object.entries(provider?.supportedCryptoCurrencies ?? {}).some(
    ([served, isServed]) => isServed === true && served.toLowerCase() === wanted,
  );
}

export function getProvidersServingAsset(providers: readonly RampsProvider[], assetId: string): RampsProvider[] {
  return providers.filter((provider) => providerServesAsset(provider, assetId));
}

/** Whether an asset can be bought in a region without the buy screens. */
export function regionHasProviderForAsset({
  providers,
  assetId,
  allProvidersEnabled,
}: {
  providers: readonly RampsProvider[];
  assetId?: string;
  allProvidersEnabled: boolean;
}): boolean {
  if (!assetId) return false;
  const serving = getProvidersServingAsset(providers, assetId);
  return serving.some(isNativeProvider) || (allProvidersEnabled && serving.length > 0);
}

export function isFiatDepositAvailable({
  providers,
  selectedProvider,
  allProvidersEnabled,
}: {
  providers: readonly RampsProvider[];
  selectedProvider?: RampsProvider | null;
  allProvidersEnabled: boolean;
}): boolean {
  return isNativeProvider(selectedProvider) || (allProvidersEnabled && providers.length > 0);
}

/** Whether the quote opens a page of the provider instead of creating an order. */
export function isCustomActionQuote({ quote }: RampsQuote): boolean {
  return quote?.isCustomAction === true;
}

/** Whether the checkout opens in the phone's browser. */
export function isExternalBrowserQuote({ quote }: RampsQuote): boolean {
  return quote?.buyWidget?.browser === PHONE_BROWSER;
}

export function isInAppOnlyQuote(quote: RampsQuote): boolean {
  return !isCustomActionQuote(quote) && !isExternalBrowserQuote(quote);
}

/** Removes an id's path and lower-cases it, as ids come in several forms. */
export function normalizeHeadlessProviderId(id: string): string {
  return id
    .trim()
    .replace(/^\/providers\//, '')
    .toLowerCase();
}

/** Picks one quote from those of all providers: the most reliable provider that is allowed and whose limits fit. */
export function pickWidenedQuote(
  { success, sorted }: RampsQuotesResponse,
  {
    amount,
    fiat,
    providers,
    allowlist,
  }: { amount: number; fiat: string; providers: readonly RampsProvider[]; allowlist?: readonly string[] },
): RampsQuote | undefined {
  const catalogue = new Map(providers.map((provider) => [normalizeHeadlessProviderId(provider.id), provider]));
  const allowed = allowlist?.length ? new Set(allowlist.map(normalizeHeadlessProviderId)) : undefined;
  const candidates = success.filter(({ provider, quote }) => {
    const id = normalizeHeadlessProviderId(provider);
    if (allowed && !allowed.has(id)) return false;
    const limit = catalogue.get(id)?.limits?.fiat?.[fiat.toLowerCase()]?.[quote.paymentMethod];
    return !limit || (limit.minAmount <= amount && amount <= limit.maxAmount);
  });
  const byProvider = new Map(candidates.map((quote) => [normalizeHeadlessProviderId(quote.provider), quote]));
  for (const order of ['reliability', 'price']) {
    const ids = sorted.find(({ sortBy }) => sortBy === order)?.ids.map(normalizeHeadlessProviderId) ?? [];
    const best = ids.find((id) => byProvider.has(id));
    if (best !== undefined) return byProvider.get(best);
  }
  return candidates[0];
}
