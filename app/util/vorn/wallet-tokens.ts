import { isObject, isPrice, tryParseJson } from '@nembra/primitives';
import { KeyValueStorage } from '../storage';
import { getVornApiBaseUrl } from './distribution';

/** What the programme says of a token that it trades in. */
export type VornWalletToken = { symbol: string; priceUsd?: number };

type Known = { key: string; readAt: number; tokens: Record<string, VornWalletToken> };

/** A price that nobody has renewed for a day is no price any more. */
const PRICE_LIFE_MS = 86_400_000;

let known: Known | undefined;

const getKey = () => `VORN_WALLET_TOKENS_V1:${getVornApiBaseUrl()}`;

/** From the last configuration that was read, in this run or an earlier one. Takes an asset id in any case. */
export function getVornWalletToken(assetId: string): VornWalletToken | undefined {
  const key = getKey();
  if (known?.key !== key) known = readStored(key);
  const token = known.tokens[assetId.toLowerCase()];
  return token && Date.now() - known.readAt > PRICE_LIFE_MS ? { symbol: token.symbol } : token;
}

export function storeVornWalletTokens(entries: Record<string, VornWalletToken>): void {
  const key = getKey();
  const tokens = Object.fromEntries(Object.entries(entries).map(([assetId, token]) => [assetId.toLowerCase(), token]));
  known = { key, readAt: Date.now(), tokens };
  KeyValueStorage.setItemSync(key, JSON.stringify(known));
}

function readStored(key: string): Known {
  const stored = tryParseJson(KeyValueStorage.getItemSync(key) ?? '');
  const { readAt, tokens } = isObject(stored) ? stored : {};
  const entries = isObject(tokens) ? Object.entries(tokens) : [];
  const usable = entries.filter((entry): entry is [string, VornWalletToken] => isToken(entry[1]));
  return { key, readAt: typeof readAt === 'number' ? readAt : 0, tokens: Object.fromEntries(usable) };
}

const isToken = (token: unknown) =>
  isObject(token) &&
  typeof token.symbol === 'string' &&
  (token.priceUsd === undefined || (isPrice(token.priceUsd) && token.priceUsd > 0));
