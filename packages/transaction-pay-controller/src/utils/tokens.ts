import { getNativeTokenAddress, type Hex, isSameHex, toChecksumAddress } from '@nembra/primitives';
import { KEYRING_TYPES_SUPPORTING_7702 } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { decodeEventLog, encodeFunctionData, erc20Abi } from 'viem';
import { CHAIN_ID_POLYGON, NATIVE_TOKEN_ADDRESS, SLIP44_COIN_TYPE_BY_CHAIN, TokenAddressTarget } from '../constants';
import type { TransactionPayControllerMessenger } from '../types';
import { getAssetsUnifyStateFeature, isChainExcludedFromNodara, isStablecoin } from './flags';
import { readQuantity, rpcRequest } from './rpc';

/** Of one whole token, as decimal texts. */
export type FiatRates = { usdRate: string; fiatRate: string };
export type TokenAmounts = { raw: string; human: string; usd: string; fiat: string };

type Messenger = TransactionPayControllerMessenger;

export const getNativeToken = (chainId: Hex): Hex => getNativeTokenAddress(chainId);

/** Both forms in which a native coin's address may come. */
export const isNativeToken = (chainId: Hex, tokenAddress: Hex): boolean =>
  isSameHex(tokenAddress, getNativeToken(chainId)) || isSameHex(tokenAddress, NATIVE_TOKEN_ADDRESS);

/** In the token's smallest unit, as the wallet knows it. */
export function getTokenBalance(messenger: Messenger, account: Hex, chainId: Hex, tokenAddress: Hex): string {
  const isUnified = getAssetsUnifyStateFeature(messenger);
  if (isNativeToken(chainId, tokenAddress)) {
    const { accountsByChainId } = isUnified
      ? messenger.call('AssetsController:getStateForTransactionPay')
      : messenger.call('AccountTrackerController:getState');
    return toInteger(findByAddress(accountsByChainId[chainId], account)?.balance);
  }
  const { tokenBalances } = isUnified
    ? messenger.call('AssetsController:getStateForTransactionPay')
    : messenger.call('TokenBalancesController:getState');
  return toInteger(findByAddress(findByAddress(tokenBalances, account)?.[chainId], tokenAddress));
}

export function getTokenInfo(
  messenger: Messenger,
  tokenAddress: Hex,
  chainId: Hex,
): { decimals: number; symbol: string } | undefined {
  if (isNativeToken(chainId, tokenAddress)) {
    const symbol = getNativeSymbol(messenger, chainId);
    return symbol ? { decimals: 18, symbol } : undefined;
  }
  const { allTokens } = getAssetsUnifyStateFeature(messenger)
    ? messenger.call('AssetsController:getStateForTransactionPay')
    : messenger.call('TokensController:getState');
  const token = Object.values(allTokens[chainId] ?? {})
    .flat()
    .find(({ address }) => isSameHex(address, tokenAddress));
  return token && { decimals: Number(token.decimals), symbol: token.symbol };
}

export function getTokenFiatRate(messenger: Messenger, tokenAddress: Hex, chainId: Hex): FiatRates | undefined {
  const symbol = getNativeSymbol(messenger, chainId);
  if (!symbol) return undefined;
  const unified = getAssetsUnifyStateFeature(messenger)
    ? messenger.call('AssetsController:getStateForTransactionPay')
    : undefined;
  const { marketData } = unified ?? messenger.call('TokenRatesController:getState');
  const { currencyRates } = unified ?? messenger.call('CurrencyRateController:getState');
  // Prices are in the chain's coin.
  const price = isNativeToken(chainId, tokenAddress)
    ? 1
    : findByAddress<{ price: number }>(marketData[chainId], tokenAddress)?.price;
  const { conversionRate, usdConversionRate } = currencyRates[symbol] ?? {};
  if (!price || !conversionRate || !usdConversionRate) return undefined;
  const inUnits = (rate: number) => new BigNumber(price).times(rate).toFixed();
  return {
    usdRate: isStablecoin(messenger, chainId, tokenAddress) ? '1' : inUnits(usdConversionRate),
    fiatRate: inUnits(conversionRate),
  };
}

/** What an amount of money buys, in the token's smallest unit. The amount is in the currency of the rate. */
export function computeRawFromFiatAmount(amount: string, decimals: number, rate: string): string | undefined {
  const quotient = new BigNumber(amount).div(rate);
  if (!new BigNumber(rate).gt(0) || !quotient.isFinite() || !quotient.gt(0)) return undefined;
  const raw = quotient.shiftedBy(decimals).integerValue(BigNumber.ROUND_DOWN);
  return raw.isZero() ? undefined : raw.toFixed();
}

export function computeTokenAmounts(raw: string, decimals: number, { usdRate, fiatRate }: FiatRates): TokenAmounts {
  const human = new BigNumber(raw).shiftedBy(-decimals);
  return {
    raw,
    human: human.toFixed(),
    usd: human.times(usdRate).toFixed(),
    fiat: human.times(fiatRate).toFixed(),
  };
}

/** As the chain has it now. */
export async function getLiveTokenBalance(
  messenger: Messenger,
  account: Hex,
  chainId: Hex,
  tokenAddress: Hex,
): Promise<string> {
  const options = { preferNodara: !isChainExcludedFromNodara(messenger, chainId) };
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'balanceOf', args: [account] });
  const call = isNativeToken(chainId, tokenAddress)
    ? { method: 'eth_getBalance', question: account }
    : { method: 'eth_call', question: { to: tokenAddress, data } };
  return String(await readQuantity({ messenger, chainId, options, ...call }));
}

export function buildCaipAssetType(chainId: Hex, tokenAddress: Hex, slip44?: number) {
  const chain = `eip155:${Number(chainId)}` as const;
  if (!isNativeToken(chainId, tokenAddress)) return `${chain}/erc20:${tokenAddress}` as const;
  return `${chain}/slip44:${slip44 ?? SLIP44_COIN_TYPE_BY_CHAIN[chainId] ?? 60}` as const;
}

/** Only Polygon's coin has two addresses. */
export function normalizeTokenAddress(address: Hex, chainId: Hex, target: TokenAddressTarget): Hex {
  if (chainId !== CHAIN_ID_POLYGON || !isNativeToken(chainId, address)) return address;
  return target === TokenAddressTarget.Relay ? NATIVE_TOKEN_ADDRESS : getNativeToken(chainId);
}

export function accountSupports7702(messenger: Messenger, address: Hex): boolean {
  return messenger
    .call('KeyringController:getState')
    .keyrings.some(
      ({ type, accounts }) =>
        (KEYRING_TYPES_SUPPORTING_7702 as readonly string[]).includes(type) &&
        accounts.some((account) => isSameHex(account, address)),
    );
}

type Call = { to?: Hex; value?: Hex; error?: string; calls?: Call[] };
type Receipt = { blockNumber: Hex; logs: { address: Hex; topics: [Hex, ...Hex[]]; data: Hex }[] } | null;

/** What a wallet received in a transaction, in the token's smallest unit. */
export async function getTransferredAmountFromTxHash({
  messenger,
  txHash,
  chainId,
  tokenAddress,
  walletAddress,
}: {
  messenger: Messenger;
  txHash: Hex;
  chainId: Hex;
  tokenAddress: Hex;
  walletAddress: Hex;
}): Promise<{ amountRaw?: string; blockNumber?: Hex }> {
  const ask = <Result>(method: string, params: unknown[]) => rpcRequest<Result>({ messenger, chainId, method, params });
  if (!isNativeToken(chainId, tokenAddress)) {
    const receipt = await ask<Receipt>('eth_getTransactionReceipt', [txHash]);
    if (!receipt) return {};
    const received = receipt.logs
      .filter(({ address }) => isSameHex(address, tokenAddress))
      .map(readTransfer)
      .filter((transfer) => isSameHex(transfer?.to, walletAddress))
      .reduce((sum, transfer) => sum + (transfer?.value ?? 0n), 0n);
    return { ...(received > 0n && { amountRaw: String(received) }), blockNumber: receipt.blockNumber };
  }

  const sumReceived = ({ to, value, error, calls = [] }: Call): bigint => {
    // What was undone brought nothing, and neither did what it called.
    if (error) return 0n;
    const own = isSameHex(to, walletAddress) ? BigInt(value ?? 0) : 0n;
    return calls.reduce((sum, call) => sum + sumReceived(call), own);
  };
  const traced = await ask<Call>('debug_traceTransaction', [txHash, { tracer: 'callTracer' }])
    .then(sumReceived)
    .catch(() => 0n);
  if (traced > 0n) return { amountRaw: String(traced) };
  const transaction = await ask<{ to?: Hex; value: Hex } | null>('eth_getTransactionByHash', [txHash]);
  const direct = isSameHex(transaction?.to ?? undefined, walletAddress) ? BigInt(transaction?.value ?? 0) : 0n;
  return direct > 0n ? { amountRaw: String(direct) } : {};
}

function readTransfer({ topics, data }: { topics: [Hex, ...Hex[]]; data: Hex }) {
  try {
    return decodeEventLog({ abi: erc20Abi, eventName: 'Transfer', topics, data }).args;
  } catch {
    return undefined;
  }
}

function getNativeSymbol(messenger: Messenger, chainId: Hex): string | undefined {
  return messenger.call('NetworkController:getNetworkConfigurationByChainId', chainId)?.nativeCurrency;
}

/** Some states have an address in its checksummed form, others as its record has it. */
function findByAddress<Value>(values: Record<string, Value> | undefined, address: Hex): Value | undefined {
  if (!values) return undefined;
  const exact = values[toChecksumAddress(address)] ?? values[address.toLowerCase()];
  return exact ?? Object.entries(values).find(([key]) => isSameHex(key, address))?.[1];
}

const toInteger = (quantity: Hex | undefined): string => String(BigInt(quantity ?? 0));
