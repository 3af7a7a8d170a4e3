import type { FetchFunction } from '@nembra/controller-host';
import {
  type CaipChainId,
  CHAIN_IDS,
  formatChainIdToCaip,
  formatChainIdToDec,
  getNativeAssetForChainId,
  type Hex,
  isObject,
  toErrorMessage,
  usableEntries,
  ZERO_ADDRESS,
} from '@nembra/primitives';
import * as v from 'valibot';
import type { FeatureId } from '../enums';
import { checkAgainstRequest, isEvmTransactionData, QuoteMismatchError } from '../quotes/checkQuote';
import type { QuoteResponse } from '../quotes/types';
import type { BatchSellTradesRequest, QuoteQuery } from '../requests';
import {
  type BatchSellTradesResponse,
  BatchSellTradesResponseSchema,
  type BridgeAsset,
  BridgeAssetSchema,
  QuoteResponseSchemaV1,
} from '../schemas';
import type { BridgeQuoteRequest } from '../types';
import { toValidationFailures } from '../validation';
import { getEthUsdtResetData } from './usdt';

/** Sends a request and returns the parsed body. */
export type FetchJson = (url: string, init?: RequestInit) => Promise<unknown>;

export function getClientHeaders({
  clientId,
  clientVersion,
  jwt,
}: {
  clientId: string;
  clientVersion?: string;
  jwt?: string;
}): Record<string, string> {
  return {
    'X-Client-Id': clientId,
    ...(clientVersion && { 'X-Client-Version': clientVersion }),
    ...(jwt && { Authorization: `Bearer ${jwt}` }),
  };
}

/** The plain address of an account or token, without a CAIP prefix. */
export function formatAddressToCaipReference(address: string): string {
  return address.slice(address.lastIndexOf(':') + 1);
}

export function formatQuoteRequest(request: BridgeQuoteRequest): QuoteQuery {
  const { walletAddress, destWalletAddress = walletAddress, slippage, fee, aggIds, bridgeIds } = request;
  return {
    walletAddress: formatAddressToCaipReference(walletAddress),
    destWalletAddress: formatAddressToCaipReference(destWalletAddress),
    srcChainId: String(formatChainIdToDec(request.srcChainId)),
    destChainId: String(formatChainIdToDec(request.destChainId)),
    srcTokenAddress: formatTokenAddress(request.srcTokenAddress),
    destTokenAddress: formatTokenAddress(request.destTokenAddress),
    srcTokenAmount: request.srcTokenAmount,
    insufficientBal: String(Boolean(request.insufficientBal)),
    resetApproval: String(Boolean(request.resetApproval)),
    gasIncluded: String(Boolean(request.gasIncluded)),
    gasIncluded7702: String(Boolean(request.gasIncluded7702)),
    ...(slippage !== undefined && { slippage: String(slippage) }),
    ...(fee !== undefined && { fee: String(fee) }),
    ...(aggIds?.length && { aggIds: aggIds.join(',') }),
    ...(bridgeIds?.length && { bridgeIds: bridgeIds.join(',') }),
  };
}

// A coin's asset id ends in its SLIP-44 number, which is not an address.
const NATIVE_REFERENCE = '0x0000000000000000000000000000000000000000';
const formatTokenAddress = (address: string) =>
  address.includes('/slip44:') ? NATIVE_REFERENCE : formatAddressToCaipReference(address);

export const formatQueryParams = (request: BridgeQuoteRequest): string =>
  new URLSearchParams(formatQuoteRequest(request) as Record<string, string>).toString();

/** The tradable tokens of a chain, by address. */
export async function fetchBridgeTokens(
  chainId: string | number,
  clientId: string,
  jwt: string | undefined,
  fetchFn: FetchJson,
  baseUrl: string,
  clientVersion?: string,
): Promise<Record<string, BridgeAsset>> {
  const headers = getClientHeaders({ clientId, clientVersion, jwt });
  const answer = await fetchFn(`${baseUrl}/getTokens?chainId=${formatChainIdToDec(chainId)}`, { headers });
  const assets = (Array.isArray(answer) ? answer : []).flatMap((entry) => {
    const { success, output } = v.safeParse(BridgeAssetSchema, entry);
    return success ? [[output.address, output]] : [];
  });
  return Object.fromEntries(assets);
}

export type FetchedQuotes = { quotes: QuoteResponse[]; validationFailures: string[] };

export async function fetchBridgeQuotes(
  request: BridgeQuoteRequest,
  signal: AbortSignal | null,
  clientId: string,
  jwt: string | undefined,
  fetchFn: FetchJson,
  baseUrl: string,
  featureId?: FeatureId,
  clientVersion?: string,
): Promise<FetchedQuotes> {
  const headers = getClientHeaders({ clientId, clientVersion, jwt });
  const answer = await fetchFn(`${baseUrl}/getQuote?${formatQueryParams(request)}`, { headers, signal });
  const failures = new Set<string>();
  const quotes = (Array.isArray(answer) ? answer : []).flatMap((item) => {
    const { quote, validationFailures } = readQuote(item, request, featureId);
    for (const failure of validationFailures) failures.add(failure);
    return quote ?? [];
  });
  return { quotes, validationFailures: [...failures] };
}

/** Checks one quote on arrival, also against the request. */
export function readQuote(
  item: unknown,
  request: BridgeQuoteRequest,
  featureId: FeatureId | undefined,
): { quote?: QuoteResponse; validationFailures: string[] } {
  try {
    const output = v.parse(QuoteResponseSchemaV1, item);
    const { approval } = output;
    const reset =
      request.resetApproval && isEvmTransactionData(approval)
        ? { ...approval, data: getEthUsdtResetData(approval) }
        : undefined;
    const quote: QuoteResponse = {
      ...output,
      quote: isEvmTransactionData(output.trade) ? withTrueSponsor(output.quote, request) : output.quote,
      chainId: formatChainIdToCaip(output.quote.srcChainId) as CaipChainId,
      featureId,
      resetApproval: reset,
      destWalletAddress: formatAddressToCaipReference(request.destWalletAddress ?? request.walletAddress),
    };
    checkAgainstRequest(quote, request);
    return { quote, validationFailures: [] };
  } catch (error) {
    if (!(error instanceof QuoteMismatchError)) return { validationFailures: toValidationFailures(error, item) };
    const bridge = (item as QuoteResponse).quote.bridgeId;
    return { validationFailures: [`${bridge}|${error.path}`] };
  }
}

/** Only a relay can sponsor the gas. If the wallet asked for none, as with most hardware accounts, the account pays it. */
const withTrueSponsor = <Terms extends { gasSponsored?: boolean }>(
  terms: Terms,
  { gasIncluded, gasIncluded7702 }: Pick<BridgeQuoteRequest, 'gasIncluded' | 'gasIncluded7702'>,
): Terms => (gasIncluded || gasIncluded7702 ? terms : { ...terms, gasSponsored: false });

/** `rows` are the chosen quotes, in order. */
export function formatBatchSellTradesRequest(
  rows: readonly QuoteResponse[],
  details: Omit<BatchSellTradesRequest, 'quotes'>,
): BatchSellTradesRequest {
  return {
    ...details,
    quotes: rows.map(({ quoteId, quote, approval, trade }) => ({ quoteId, quote, approval, trade })),
  };
}

export async function fetchBatchSellTrades(
  rows: readonly QuoteResponse[],
  details: Omit<BatchSellTradesRequest, 'quotes'>,
  signal: AbortSignal | null,
  clientId: string,
  jwt: string | undefined,
  fetchFn: FetchFunction,
  baseUrl: string,
  clientVersion?: string,
): Promise<BatchSellTradesResponse> {
  const response = await fetchFn(`${baseUrl}/obtainGaslessBatch`, {
    method: 'POST',
    headers: { ...getClientHeaders({ clientId, clientVersion, jwt }), 'Content-Type': 'application/json' },
    body: JSON.stringify(formatBatchSellTradesRequest(rows, details)),
    signal,
  });
  if (!response.ok) throw new Error(`Failed to fetch batch sell trades. ${response.statusText}`);
  try {
    return withTrueSponsor(v.parse(BatchSellTradesResponseSchema, await response.json()), details);
  } catch (error) {
    throw new Error(`Invalid batch simulation response. ${toErrorMessage(error)}`);
  }
}

/** The address that swaps use for a chain's coin. */
export const DEFAULT_TOKEN_ADDRESS = ZERO_ADDRESS;

/** The tokens that the swaps API lists for a chain, followed by the chain's coin. */
export async function fetchTokens(
  chainId: Hex,
  fetchFn: FetchJson,
  clientId: string | undefined,
  baseUrl: string,
): Promise<BridgeAsset[]> {
  // A local chain uses the tokens of Ethereum.
  const listedChainId = chainId === CHAIN_IDS.LOCALHOST ? CHAIN_IDS.MAINNET : chainId;
  const headers = clientId ? { 'X-Client-Id': clientId } : undefined;
  const answer = await fetchFn(`${baseUrl}/networks/${Number(listedChainId)}/tokens`, { headers });
  const tokens = v.parse(usableEntries(BridgeAssetSchema), answer);
  const coin = { ...getNativeAssetForChainId(listedChainId), address: DEFAULT_TOKEN_ADDRESS, chainId: Number(chainId) };
  return [...tokens.filter(({ address }) => address !== DEFAULT_TOKEN_ADDRESS), coin];
}

type PriceRequest = {
  assetIds: readonly string[];
  clientId: string;
  clientVersion?: string;
  fetchFn: FetchJson;
  /** The price service's URL. */
  baseUrl: string;
  signal?: AbortSignal | null;
};
export type AssetPrices = Record<string, Record<string, string>>;

export async function fetchAssetPricesForCurrency({
  currency,
  assetIds,
  clientId,
  clientVersion,
  fetchFn,
  baseUrl,
  signal,
}: PriceRequest & { currency: string }): Promise<AssetPrices> {
  const ids = assetIds.filter(Boolean);
  if (ids.length === 0) return {};
  const query = new URLSearchParams({ assetIds: ids.join(','), vsCurrency: currency });
  const headers = getClientHeaders({ clientId, clientVersion });
  const answer = await fetchFn(`${baseUrl}/v3/spot-prices?${query}`, { headers, signal });
  if (!isObject(answer) || Array.isArray(answer)) return {};
  const prices = Object.entries(answer).flatMap(([assetId, entry]) => {
    if (!isObject(entry) || assetId === '__proto__') return [];
    // The price is stored under the currency's name, or as `price` in the requested currency.
    const price = entry[currency] ?? entry[currency.toLowerCase()] ?? entry.price;
    const isKnown = typeof price === 'number' && price > 0 && price < 1e21;
    return [[assetId, isKnown ? { [currency]: toPlainText(price) } : {}]];
  });
  return Object.fromEntries(prices);
}

export async function fetchAssetPrices({
  currencies,
  ...request
}: PriceRequest & { currencies: Iterable<string> }): Promise<AssetPrices> {
  const answers = await Promise.allSettled(
    [...currencies].map((currency) => fetchAssetPricesForCurrency({ ...request, currency })),
  );
  const merged: AssetPrices = {};
  for (const answer of answers) {
    if (answer.status === 'rejected') continue;
    for (const [assetId, price] of Object.entries(answer.value)) merged[assetId] = { ...merged[assetId], ...price };
  }
  return merged;
}

// Small numbers would otherwise be written with an exponent.
const toPlainText = (price: number) =>
  /e/.test(String(price)) ? price.toFixed(20).replace(/\.?0+$/, '') : String(price);
