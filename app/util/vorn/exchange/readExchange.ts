/*
 * Reads the buyer's allowance and a price quote from the chain by `eth_call`, without sending a
 * transaction. For a quote, several reads run through `runQuoteReads`, and their answers are
 * judged only once all have arrived. The checks then go from the pause to the tokens to the
 * amounts, and the first that fails decides the error code. Amounts stay bigint until the quote is
 * assembled.
 */
import type { Provider } from '@nembra/network-controller';
import { areAddressesEqual, type Hex, isRevert } from '@nembra/primitives';
import { VORN_EXCHANGE_ABI, VORN_TOKEN_ABI, type VornPublicConfig } from '@nembra/vorn-protocol';
import { encodeFunctionData } from 'viem';
import { withProviderRequestTimeout } from '../transactions';
import { assertAddress, assertUint256, decodeAddress, decodeBool, decodeUint } from './decodeResults';
import { VornExchangeError } from './errors';
import { runQuoteReads } from './runQuoteReads';

/**
 * A quote with raw amounts as decimal strings. If the contract cannot deliver `minimumVornRaw`, the purchase reverts.
 */
export type VornExchangeQuote = {
  /** The exchange contract that gave the quote. */
  exchange: Hex;
  paymentAmountRaw: string;
  grossVornRaw: string;
  feeVornRaw: string;
  netVornRaw: string;
  minimumVornRaw: string;
  /** In milliseconds since 1970. */
  expiresAt: number;
};

export const VORN_EXCHANGE_QUOTE_LIFE_MS = 60_000;
/** The most that the price may change until the purchase is confirmed. */
const SLIPPAGE_BPS = 50n;

/** The owner's USDT allowance for the exchange. */
export async function readVornExchangeAllowance({
  config,
  owner,
  provider,
}: {
  config: VornPublicConfig;
  owner: string;
  provider: Provider;
}): Promise<bigint> {
  const [buyer, token] = [assertAddress(owner, 'buyer'), assertAddress(config.usdtToken, 'payment token')];
  const args = [buyer, assertAddress(config.exchangeAddress, 'exchange')] as const;
  const data = encodeFunctionData({ abi: VORN_TOKEN_ABI, functionName: 'allowance', args });
  return decodeUint(VORN_TOKEN_ABI, 'allowance', await ethCall(provider, token, data));
}

/** The exchange's current quote for an amount of raw USDT. */
export async function readVornExchangeQuote({
  config,
  paymentAmount,
  provider,
}: {
  config: VornPublicConfig;
  paymentAmount: bigint;
  provider: Provider;
}): Promise<VornExchangeQuote> {
  const exchange = assertAddress(config.exchangeAddress, 'exchange');
  assertUint256(paymentAmount, 'payment');
  // The casts switch off viem's typing of names and arguments, so the compiler does not check them
  // against the ABI. A misspelt function name fails only at run time.
  const ask = (functionName: string, args: bigint[] = []) =>
    ethCall(provider, exchange, encodeFunctionData({ abi: VORN_EXCHANGE_ABI as never, functionName, args } as never));
  const balanceCall = encodeFunctionData({ abi: VORN_TOKEN_ABI, functionName: 'balanceOf', args: [exchange] });
  // The names on the left follow the order of the reads below, so a read that is added or moved
  // must change in both places.
  const [paused, payment, vorn, gross, fee, reserve] = await runQuoteReads([
    () => ask('tradingPaused'),
    () => ask('paymentToken'),
    () => ask('vornToken'),
    () => ask('grossVornFor', [paymentAmount]),
    () => ask('feeVornFor', [paymentAmount]),
    // Ask the token, not the exchange, for the reserve: an exchange that misreports it could take the money without
    // delivering.
    () => ethCall(provider, config.vornToken, balanceCall),
  ]);

  if (decodeBool(VORN_EXCHANGE_ABI, paused))
    throw new VornExchangeError('TRADING_PAUSED', 'The VORN exchange is paused');
  // The config decides which tokens count. An exchange with another payment or VORN token is
  // refused before its amounts are used.
  const isOurs =
    areAddressesEqual(decodeAddress(VORN_EXCHANGE_ABI, 'paymentToken', payment), config.usdtToken) &&
    areAddressesEqual(decodeAddress(VORN_EXCHANGE_ABI, 'vornToken', vorn), config.vornToken);
  if (!isOurs) throw new VornExchangeError('WRONG_TOKENS', 'The VORN exchange trades other tokens');
  const grossVorn = decodeUint(VORN_EXCHANGE_ABI, 'grossVornFor', gross);
  const feeVorn = decodeUint(VORN_EXCHANGE_ABI, 'feeVornFor', fee);
  const netVorn = grossVorn - feeVorn;
  // A fee as large as the gross amount leaves nothing to buy, and a larger one makes the
  // difference negative. Both are refused, as is a net amount above the exchange's own VORN
  // balance; one equal to it passes.
  if (netVorn <= 0n || netVorn > decodeUint(VORN_TOKEN_ABI, 'balanceOf', reserve)) {
    throw new VornExchangeError('INSUFFICIENT_RESERVE', 'The VORN exchange cannot deliver this amount');
  }
  return {
    exchange,
    paymentAmountRaw: String(paymentAmount),
    grossVornRaw: String(grossVorn),
    feeVornRaw: String(feeVorn),
    netVornRaw: String(netVorn),
    minimumVornRaw: String(netVorn - (netVorn * SLIPPAGE_BPS) / 10_000n),
    expiresAt: Date.now() + VORN_EXCHANGE_QUOTE_LIFE_MS,
  };
}

async function ethCall(provider: Provider, to: Hex, data: Hex): Promise<unknown> {
  // Passed as a function, so that the request starts inside the timeout wrapper.
  const request = () => provider.request({ method: 'eth_call', params: [{ to, data }, 'latest'] });
  try {
    return await withProviderRequestTimeout(request);
  } catch (error) {
    // A revert is the contract's own refusal, so it is kept apart from failures to get an answer,
    // which become `RPC_UNAVAILABLE`.
    if (isRevert(error)) throw new VornExchangeError('INVALID_REQUEST', 'The VORN exchange has refused the question');
    throw new VornExchangeError('RPC_UNAVAILABLE', 'The VORN exchange could not be asked');
  }
}
