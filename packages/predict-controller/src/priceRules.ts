import type { PredictOutcomeToken } from './types/market';
import type { PriceResult } from './types/prices';

/** The best offers for a share, as received from the venue's socket. */
export type BookTop = { bestBid: number; bestAsk: number };
type Token = Pick<PredictOutcomeToken, 'id' | 'price' | 'buyPrice'>;

export const isValidPrice = (price: unknown): price is number =>
  typeof price === 'number' && Number.isFinite(price) && price > 0;

export const getDisplayBuyPrice = ({ buyPrice, price }: Token): number => buyPrice ?? price;

/** The current price of a share: from the socket, else from the last prices read, else from its market. */
export function getPredictBuyPrice(
  token: Token | undefined,
  book?: BookTop,
  results?: readonly PriceResult[],
): number | undefined {
  if (!token) return undefined;
  return [book?.bestAsk, findEntry(token, results)?.buy, token.price].find(isValidPrice);
}

/** The middle between the buy and the sell price of a share. */
export function getPredictMidPrice(
  token: Token | undefined,
  book?: BookTop,
  results?: readonly PriceResult[],
): number | undefined {
  if (!token) return undefined;
  const entry = findEntry(token, results);
  const middles = [getMiddle(book?.bestBid, book?.bestAsk), getMiddle(entry?.buy, entry?.sell)];
  return [...middles, token.price].find(isValidPrice);
}

const findEntry = ({ id }: Token, results: readonly PriceResult[] = []) =>
  results.find((result) => result?.outcomeTokenId === id)?.entry;

const getMiddle = (one?: number, other?: number) =>
  isValidPrice(one) && isValidPrice(other) ? (one + other) / 2 : undefined;
