/*
 * Answers what the wallet or the chain knows of a token: its balance, decimals, symbol, price and
 * CAIP id. Several functions branch on isNativeToken, because a chain's coin is stored and queried
 * differently from a contract token. Stored values come through readAssets, while
 * getLiveTokenBalance asks a node. The result of getTokenFiatRate has the shape that
 * computeTokenAmounts takes, and its dollar rate suits computeRawFromFiatAmount. Amounts are
 * passed as decimal strings, so that large ones lose no digits.
 */
import { encodeBalanceOf } from '@nembra/network-controller';
import { type CaipAssetType, type Hex, isSameHex, readAmount, toChecksumAddress } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { CHAIN_ID_POLYGON, NATIVE_TOKEN_ADDRESS, SLIP44_COIN_TYPE_BY_CHAIN, TokenAddressTarget } from '../constants';
import { getAssetsUnifyStateFeature, getStablecoins, isChainExcludedFromNodara } from '../flags';
import type { TransactionPayAmount, TransactionPayControllerMessenger } from '../types';
import { rpcRequest } from './rpc';

const POLYGON_NATIVE_TOKEN = '0x0000000000000000000000000000000000001010';
/**
 * Used in a coin's CAIP id if neither the caller nor the table by chain gives a type.
 */
const DEFAULT_COIN_TYPE = 60;

/** The value of one whole token, in dollars and in the user's currency. */
export type TokenFiatRate = { usdRate: string; fiatRate: string };

/** The address that the wallet's own token data uses for a chain's coin. */
export const getNativeToken = (chainId: Hex): Hex =>
  isSameHex(chainId, CHAIN_ID_POLYGON) ? POLYGON_NATIVE_TOKEN : NATIVE_TOKEN_ADDRESS;

/** Whether an address stands for the chain's coin. Polygon's coin has two such addresses. */
export const isNativeToken = (chainId: Hex, tokenAddress: Hex): boolean =>
  isSameHex(tokenAddress, getNativeToken(chainId)) || isSameHex(tokenAddress, NATIVE_TOKEN_ADDRESS);

/**
 * Undefined if the wallet has no configuration for the chain.
 */
const getNativeSymbol = (messenger: TransactionPayControllerMessenger, chainId: Hex): string | undefined =>
  messenger.call('NetworkController:getNetworkConfigurationByChainId', chainId)?.nativeCurrency;

/** The wallet's token data, from the unified assets state or the older controllers. */
function readAssets(messenger: TransactionPayControllerMessenger) {
  const isUnified = getAssetsUnifyStateFeature(messenger);
  const unified = isUnified ? messenger.call('AssetsController:getStateForTransactionPay') : undefined;
  // Each getter falls back on its own. An older controller is asked only when its getter runs and
  // the unified state lacks that part.
  return {
    getBalances: () => unified?.tokenBalances ?? messenger.call('TokenBalancesController:getState').tokenBalances,
    getCoins: () => unified?.accountsByChainId ?? messenger.call('AccountTrackerController:getState').accountsByChainId,
    getTokens: () => unified?.allTokens ?? messenger.call('TokensController:getState').allTokens,
    getMarketData: () => unified?.marketData ?? messenger.call('TokenRatesController:getState').marketData,
    getCurrencyRates: () => unified?.currencyRates ?? messenger.call('CurrencyRateController:getState').currencyRates,
  };
}

/** The last balance that the wallet read, in smallest units. */
export function getTokenBalance(
  messenger: TransactionPayControllerMessenger,
  account: Hex,
  chainId: Hex,
  tokenAddress: Hex,
): string {
  const { getBalances, getCoins } = readAssets(messenger);
  // The two sources are keyed differently: coins by chain and then checksummed account, tokens by
  // lower-case account, chain and then checksummed token. A key in another case would find nothing
  // and look like a zero balance.
  const balance = isNativeToken(chainId, tokenAddress)
    ? getCoins()[chainId]?.[toChecksumAddress(account) as Hex]?.balance
    : getBalances()[account.toLowerCase() as Hex]?.[chainId]?.[toChecksumAddress(tokenAddress) as Hex];
  // A balance that was never read also becomes "0", so callers cannot tell it from an empty
  // account.
  return BigInt(balance ?? '0x0').toString();
}

export function getTokenInfo(
  messenger: TransactionPayControllerMessenger,
  tokenAddress: Hex,
  chainId: Hex,
): { decimals: number; symbol: string } | undefined {
  // A coin is in no token list, so its symbol comes from the network configuration, and without
  // one there is no answer.
  if (isNativeToken(chainId, tokenAddress)) {
    const symbol = getNativeSymbol(messenger, chainId);
    return symbol ? { decimals: 18, symbol } : undefined;
  }
  // The chain's entry holds several token lists. They are joined, so a token is found whichever
  // list it is in.
  const tokens = Object.values(readAssets(messenger).getTokens()[chainId] ?? {}).flat();
  const token = tokens.find(({ address }) => isSameHex(address as Hex, tokenAddress));
  return token && { decimals: Number(token.decimals), symbol: token.symbol };
}

/**
 * The chain id must be spelled as in the services' table; a chain without an entry gives
 * undefined.
 */
export const getKusdAddress = (messenger: TransactionPayControllerMessenger, chainId: Hex): Hex | undefined =>
  messenger.call('TransactionPayController:getServices').kusdAddresses[chainId];

/**
 * Only the arguments are put in lower case here, so the table from the flags has to be in lower
 * case already.
 */
export const isStablecoin = (messenger: TransactionPayControllerMessenger, chainId: Hex, tokenAddress: Hex): boolean =>
  getStablecoins(messenger)[chainId.toLowerCase()]?.includes(tokenAddress.toLowerCase()) ?? false;

/**
 * Market prices are in the chain's coin, so each rate is that price times the coin's own rate: a
 * price of 0.002 with a coin at 2500 dollars gives 5 dollars. Undefined if any part is missing or
 * zero.
 */
export function getTokenFiatRate(
  messenger: TransactionPayControllerMessenger,
  tokenAddress: Hex,
  chainId: Hex,
): TokenFiatRate | undefined {
  const symbol = getNativeSymbol(messenger, chainId);
  if (!symbol) return undefined;
  const { getCurrencyRates, getMarketData } = readAssets(messenger);
  const quoted = getMarketData()[chainId]?.[toChecksumAddress(tokenAddress) as Hex]?.price;
  // A coin is worth one of itself, so it needs no market entry. For other tokens a missing entry
  // means that the price is unknown.
  const price = isNativeToken(chainId, tokenAddress) ? (quoted ?? 1) : quoted;
  const { conversionRate, usdConversionRate } = getCurrencyRates()[symbol] ?? {};
  if (!price || !conversionRate || !usdConversionRate) return undefined;
  // A stablecoin counts as exactly one dollar, but its rate in the user's currency still follows
  // the market price.
  return {
    usdRate: isStablecoin(messenger, chainId, tokenAddress)
      ? '1'
      : new BigNumber(price).times(usdConversionRate).toFixed(),
    fiatRate: new BigNumber(price).times(conversionRate).toFixed(),
  };
}

/** How much of a token an amount of money buys, in smallest units, rounded down. Undefined if the result is zero. */
export function computeRawFromFiatAmount(amount: string, decimals: number, usdRate: string): string | undefined {
  const units = new BigNumber(amount).div(usdRate);
  // Dividing by a zero rate gives infinity or NaN, and two negative inputs would give a positive
  // result, so the rate is checked as well as the quotient.
  if (!new BigNumber(usdRate).gt(0) || !units.isFinite() || !units.gt(0)) return undefined;
  // With 10 dollars, a rate of 3 and 6 decimals, 3.33… tokens become 3333333 units.
  const raw = units.shiftedBy(decimals).integerValue(BigNumber.ROUND_DOWN);
  return raw.isZero() ? undefined : raw.toFixed();
}

/**
 * With raw "1500000", 6 decimals and a dollar rate of 2, human is "1.5" and usd is "3". toFixed
 * keeps very small or large values out of exponent notation.
 */
export function computeTokenAmounts(
  raw: string,
  decimals: number,
  { fiatRate, usdRate }: TokenFiatRate,
): TransactionPayAmount {
  const human = new BigNumber(raw).shiftedBy(-decimals);
  return { raw, human: human.toFixed(), usd: human.times(usdRate).toFixed(), fiat: human.times(fiatRate).toFixed() };
}

/** Some nodes do not support "pending". */
const BLOCK_TAGS = ['pending', 'latest'] as const;

/** The current balance on the chain, in smallest units. */
export async function getLiveTokenBalance(
  messenger: TransactionPayControllerMessenger,
  account: Hex,
  chainId: Hex,
  tokenAddress: Hex,
): Promise<string> {
  const options = { preferNodara: !isChainExcludedFromNodara(messenger, chainId) };
  const read = async (tag: (typeof BLOCK_TAGS)[number]): Promise<string> => {
    const answer = isNativeToken(chainId, tokenAddress)
      ? await rpcRequest({ messenger, chainId, method: 'eth_getBalance', params: [account, tag], options })
      : await rpcRequest({
          messenger,
          chainId,
          method: 'eth_call',
          params: [{ to: tokenAddress, data: encodeBalanceOf(account) }, tag],
          options,
        });
    const balance = readAmount(answer);
    if (balance === undefined) throw new Error('The node tells no balance');
    return balance.toString();
  };
  // Any failure of the first read leads to the second, including an answer that holds no balance.
  // If the second fails too, its error reaches the caller.
  return read(BLOCK_TAGS[0]).catch(() => read(BLOCK_TAGS[1]));
}

export function buildCaipAssetType(chainId: Hex, tokenAddress: Hex, slip44?: number): CaipAssetType {
  // CAIP ids need the chain id in decimal: 0x89 becomes eip155:137.
  const chain = `eip155:${BigInt(chainId)}` as const;
  if (!isNativeToken(chainId, tokenAddress)) return `${chain}/erc20:${tokenAddress}`;
  return `${chain}/slip44:${slip44 ?? SLIP44_COIN_TYPE_BY_CHAIN[chainId] ?? DEFAULT_COIN_TYPE}`;
}

/** Only Polygon's coin has two addresses. */
export function normalizeTokenAddress(address: Hex, chainId: Hex, target: TokenAddressTarget): Hex {
  if (!isSameHex(chainId, CHAIN_ID_POLYGON)) return address;
  const [from, to]: [Hex, Hex] =
    target === TokenAddressTarget.Relay
      ? [POLYGON_NATIVE_TOKEN, NATIVE_TOKEN_ADDRESS]
      : [NATIVE_TOKEN_ADDRESS, POLYGON_NATIVE_TOKEN];
  return isSameHex(address, from) ? to : address;
}
