import {
  type EvmTransactionData,
  getSentAmountInMinimalUnit,
  isCrossChain,
  QuoteMismatchError,
  type QuoteResponse,
} from '@nembra/bridge-controller';
import { encodeBalanceOf } from '@nembra/network-controller';
import { formatChainIdToHex, type Hex, isNativeAddress, isSameHex, readAmount } from '@nembra/primitives';
import {
  type GetSimulationConfig,
  getLoggedLosses,
  type SimulationResponse,
  type SimulationResult,
  SimulationUnsupportedError,
  simulateTransactions,
  sumNativeTransfers,
} from '@nembra/transaction-controller';

const UNTRIED = 'The trade could not be tried out';

type Trial = {
  calls: readonly EvmTransactionData[];
  quoteResponses: readonly QuoteResponse[];
  accountAddress: string;
  /** What is deducted from the received token afterwards. */
  fee?: bigint;
  getSimulationConfig: GetSimulationConfig;
};

/**
 * Only the contract can read from the call data what is taken, who receives it and how much at least. So the trade is
 * simulated, and refused if it takes more than requested, or if a swap returns less than the minimum. A simulation
 * cannot show what a bridge pays out on the other chain. The author of the call data could make a simulation fail on
 * purpose, so a trade that cannot be simulated is not signed, except on chains without simulation.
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
  const look = { from, to: token, data: encodeBalanceOf(receiver) };
  const isBridge = isCrossChain(quote.srcChainId, quote.destChainId);
  const looks = isBridge || isNativeAddress(token) ? [] : [look];
  const steps = calls.map(({ to, data, value }) => ({ from, to, data, value }));
  const request = {
    transactions: [...looks, ...steps, ...looks],
    withCallTrace: true,
    withLogs: true,
    withDefaultBlockOverrides: true,
    getSimulationConfig,
  };
  const trial = await simulateTransactions(formatChainIdToHex(quote.srcChainId), request).catch((error) => {
    if (!(error instanceof SimulationUnsupportedError)) throw error;
  });
  if (!trial) return;
  const { transactions: results } = trial;
  if (results.length !== request.transactions.length) throw new Error(UNTRIED);
  // A recipient's contract could refuse the simulated payment, and take everything after the signature.
  if (results.some(({ error }) => error)) throw new Error('The trade would fail');
  // Call data can make a trace so long that the service omits it. Without a trace there would seem to be no losses.
  const ofTrade = results.slice(looks.length, looks.length + steps.length);
  if (!ofTrade.every(({ callTrace }) => callTrace)) throw new Error(UNTRIED);
  checkLosses({ transactions: results }, quoteResponses, from);
  if (isBridge) return;
  const received = isNativeAddress(token) ? sumReceivedCoins(results, receiver) : getGrowth(results);
  if (received === undefined) throw new Error(UNTRIED);
  const minimum = quoteResponses.reduce((sum, response) => sum + BigInt(response.quote.minDestTokenAmount), 0n);
  const isWhole = quoteResponses.every((response) => isSameHex(response.quote.destAsset.address, token));
  if (isWhole && received < minimum - fee) throw new QuoteMismatchError('trade.data');
}

/** With an allowance from an earlier trade, a known contract could take other tokens, or more of this one. */
function checkLosses(trial: SimulationResponse, quoteResponses: readonly QuoteResponse[], account: Hex): void {
  for (const { address, id, amount } of getLoggedLosses(trial, account)) {
    const asked = quoteResponses
      .filter(({ quote }) => isSameHex(quote.srcAsset.address, address))
      .reduce((sum, { quote }) => sum + getSentAmountInMinimalUnit(quote), 0n);
    if (id !== undefined || amount > asked) throw new QuoteMismatchError('trade.data');
  }
}

const sumReceivedCoins = (results: SimulationResult[], receiver: Hex): bigint =>
  results.reduce((sum, { callTrace }) => sum + sumNativeTransfers(callTrace, receiver), 0n);

function getGrowth(results: SimulationResult[]): bigint | undefined {
  const [before, after] = [results[0], results.at(-1)].map((result) => readAmount(result?.return));
  return before === undefined || after === undefined ? undefined : after - before;
}
