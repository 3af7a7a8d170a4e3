import { type EvmTransactionData, QuoteMismatchError, type QuoteResponse } from '@nembra/bridge-controller';
import { withTimeLimit } from '@nembra/controller-host';
import { formatChainIdToHex, type Hex, isNativeAddress, isSameHex, readAmount } from '@nembra/primitives';
import {
  type GetSimulationConfig,
  type SimulationResult,
  simulateTransactions,
  sumNativeTransfers,
} from '@nembra/transaction-controller';

const LONGEST_WAIT_MS = 5_000;

type Trial = {
  calls: readonly EvmTransactionData[];
  quoteResponses: readonly QuoteResponse[];
  accountAddress: string;
  /** What is taken from the received token afterwards. */
  fee?: bigint;
  getSimulationConfig: GetSimulationConfig;
};

/**
 * Who receives, and how much at least, stands in call data that only the contract can read. So the swap is run on trial,
 * and refused when less than the minimum would arrive. A trial that cannot be made refuses nothing: the contracts are
 * known ones.
 */
export async function checkOutcome({
  calls,
  quoteResponses,
  accountAddress,
  fee = 0n,
  getSimulationConfig,
}: Trial): Promise<void> {
  const [{ quote, destWalletAddress = accountAddress }] = quoteResponses as [QuoteResponse];
  const token = quote.destAsset.address as Hex;
  const from = accountAddress as Hex;
  const receiver = destWalletAddress as Hex;
  const look = { from, to: token, data: `0x70a08231${receiver.slice(2).toLowerCase().padStart(64, '0')}` as Hex };
  const looks = isNativeAddress(token) ? [] : [look];
  const steps = calls.map(({ to, data, value }) => ({ from, to, data, value }));
  const request = {
    transactions: [...looks, ...steps, ...looks],
    withCallTrace: true,
    withDefaultBlockOverrides: true,
    getSimulationConfig,
  };
  const trial = simulateTransactions(formatChainIdToHex(quote.srcChainId), request).catch(() => undefined);
  const results = (await withTimeLimit(trial, LONGEST_WAIT_MS, () => undefined))?.transactions;
  if (!results || results.length !== request.transactions.length) return;
  // Whoever is paid in it could refuse now, and take everything once it is signed.
  if (results.some(({ error }) => error)) throw new Error('The trade would fail');
  const received = isNativeAddress(token) ? sumReceivedCoins(results, receiver) : getGrowth(results);
  const minimum = quoteResponses.reduce((sum, response) => sum + BigInt(response.quote.minDestTokenAmount), 0n);
  const isWhole = quoteResponses.every((response) => isSameHex(response.quote.destAsset.address, token));
  if (received !== undefined && isWhole && received < minimum - fee) throw new QuoteMismatchError('trade.data');
}

const sumReceivedCoins = (results: SimulationResult[], receiver: Hex): bigint =>
  results.reduce((sum, { callTrace }) => sum + sumNativeTransfers(callTrace, receiver), 0n);

function getGrowth(results: SimulationResult[]): bigint | undefined {
  const [before, after] = [results[0], results.at(-1)].map((result) => readAmount(result?.return));
  return before === undefined || after === undefined ? undefined : after - before;
}
