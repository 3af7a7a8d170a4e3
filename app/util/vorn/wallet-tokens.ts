import { isYoungerThan } from '@nembra/controller-host';
import { isObject, isPrice, tryParseJson } from '@nembra/primitives';
import { KeyValueStorage } from '../storage';
import { getVornApiBaseUrl } from './distribution';

/** The programme's data about one of its tokens. */
export type VornWalletToken = { symbol: string; priceUsd?: number };

type Known = { readAt: number; tokens: Record<string, VornWalletToken> };

/** A price that is older than a day is ignored. */
const PRICE_LIFE_MS = 86_400_000;

// Cache the parsed data, since lists read it for every row.
let lastRead: { text: string; known: Known } | undefined;

const getKey = () => `VORN_WALLET_TOKENS_V1:${getVornApiBaseUrl()}`;

/**
 * A token's data from the last configuration, which may be from an earlier run of the app. The asset id is
 * case-insensitive.
 */
export function getVornWalletToken(assetId: string): VornWalletToken | undefined {
  const text = KeyValueStorage.getItemSync(getKey()) ?? '';
  if (lastRead?.text !== text) lastRead = { text, known: parse(text) };
  const { readAt, tokens } = lastRead.known;
  const token = tokens[assetId.toLowerCase()];
  return token && !isYoungerThan(PRICE_LIFE_MS, readAt) ? { symbol: token.symbol } : token;
}

export function storeVornWalletTokens(entries: Record<string, VornWalletToken>): void {
  const tokens = Object.fromEntries(Object.entries(entries).map(([assetId, token]) => [assetId.toLowerCase(), token]));
  KeyValueStorage.setItemSync(getKey(), JSON.stringify({ readAt: Date.now(), tokens }));
}

function parse(text: string): Known {
  const stored = tryParseJson(text);
  const { readAt, tokens } = isObject(stored) ? stored : {};
  const entries = isObject(tokens) ? Object.entries(tokens) : [];
  const usable = entries.filter((entry): entry is [string, VornWalletToken] => isToken(entry[1]));
  return { readAt: typeof readAt === 'number' ? readAt : 0, tokens: Object.fromEntries(usable) };
}

const isToken = (token: unknown) =>
  isObject(token) &&
  typeof token.symbol === 'string' &&
  (token.priceUsd === undefined || (isPrice(token.priceUsd) && token.priceUsd > 0));
