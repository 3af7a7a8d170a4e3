import type { CustomAction, Quote, QuoteError, SortedQuotes } from '@nembra/on-ramp-sdk';

/** The service's keys for its sort orders. */
const BY = { reliability: '1', price: '2' } as const;

export type QuoteOrders = {
  quotesByPriceWithoutError: Quote[];
  quotesByReliabilityWithoutError: Quote[];
  recommendedQuote: Quote | undefined;
};

/**
 * Sorts the quotes as the service specifies. Recommends a provider from which the user has bought before, else the most
 * reliable one.
 */
export function sortQuotes(
  quotes: readonly (Quote | QuoteError)[] = [],
  sorted: SortedQuotes = [],
  pastProviderIds: readonly string[] = [],
): QuoteOrders {
  const priced = quotes.filter((quote): quote is Quote => !quote.error && !quote.isCustomAction);
  const order = (sortBy: string) => {
    const ids = sorted.find((one) => one.sortBy === sortBy)?.ids ?? [];
    const rankOf = ({ provider }: Quote) => (ids.includes(provider.id) ? ids.indexOf(provider.id) : ids.length);
    return [...priced].sort(
      (one, other) => rankOf(one) - rankOf(other) || Number(other.amountOut) - Number(one.amountOut),
    );
  };
  const byReliability = order(BY.reliability);
  return {
    quotesByPriceWithoutError: order(BY.price),
    quotesByReliabilityWithoutError: byReliability,
    recommendedQuote: byReliability.find(({ provider }) => pastProviderIds.includes(provider.id)) ?? byReliability[0],
  };
}

/** Offers of providers that only show their price on their own page. */
export function listCustomOffers(
  quotes: readonly (Quote | QuoteError)[] = [],
  customActions: readonly CustomAction[] = [],
): Quote[] {
  const ids = customActions.map(({ buy }) => buy.providerId);
  return quotes.filter((quote): quote is Quote => !quote.error && ids.includes(quote.provider.id));
}

/** Recommends an offer without a price, unless the user has already bought from the recommended provider. */
export function recommendCustomAction(
  customActions: readonly CustomAction[] | undefined,
  recommendedQuote: { provider: { id: string } } | undefined,
  pastProviderIds: readonly string[],
): CustomAction | undefined {
  const isKnown = recommendedQuote && pastProviderIds.includes(recommendedQuote.provider.id);
  return isKnown ? undefined : customActions?.[0];
}
