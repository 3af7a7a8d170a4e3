import { isObject, isPrice, tryParseJson } from '@nembra/primitives';
import { KeyValueStorage } from '../storage';
import { getVornApiBaseUrl } from './distribution';

/** What the programme says of a token that it trades in. */
export type VornWalletToken = { symbol: string; priceUsd?: number };

let known: { key: string; tokens: Record<string, VornWalletToken> } | undefined;

const getKey = () => `VORN_WALLET_TOKENS_V1:${getVornApiBaseUrl()}`;

/** From the last configuration that was read, in this run or an earlier one. Takes an asset id in any case. */
export function getVornWalletToken(assetId: string): VornWalletToken | undefined {
  const key = getKey();
  if (known?.key !== key) known = { key, tokens: readStored(key) };
  return known.tokens[assetId.toLowerCase()];
}

export function storeVornWalletTokens(entries: Record<string, VornWalletToken>): void {
  const key = getKey();
  const tokens = Object.fromEntries(Object.entries(entries).map(([assetId, token]) => [assetId.toLowerCase(), token]));
  known = { key, tokens };
  KeyValueStorage.setItemSync(key, JSON.stringify(tokens));
}

function readStored(key: string): Record<string, VornWalletToken> {
  const stored = tryParseJson(KeyValueStorage.getItemSync(key) ?? '');
  const entries = isObject(stored) ? Object.entries(stored) : [];
  return Object.fromEntries(entries.filter(([, token]) => isToken(token))) as Record<string, VornWalletToken>;
}

const isToken = (token: unknown) =>
  isObject(token) &&
  typeof token.symbol === 'string' &&
  (token.priceUsd === undefined || (isPrice(token.priceUsd) && token.priceUsd > 0));
