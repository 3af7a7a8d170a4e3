import {
  type EvmTransactionData,
  getSentAmountInMinimalUnit,
  isCrossChain,
  QuoteMismatchError,
  type QuoteResponse,
} from '@nembra/bridge-controller';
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
  /** What is taken from the received token afterwards. */
  fee?: bigint;
  getSimulationConfig: GetSimulationConfig;
};

/**
 * What is taken, who receives and how much at least stands in call data that only the contract can read. So the trade is
 * run on trial, and refused when it takes more than was asked, or when a swap brings less than the minimum. What a bridge
 * will pay out on the other chain no trial can tell. Known contracts pay whom the call data name, and whoever wrote them
 * can make a trial too heavy to be answered: so what could not be tried is not signed, but on a chain without trials.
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
  // Whoever is paid in it could refuse now, and take everything once it is signed.
  if (results.some(({ error }) => error)) throw new Error('The trade would fail');
  // Call data can make a trace so long that the service leaves it out. Without one nothing seems to be lost.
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

/** An allowance from an earlier trade would let a known contract take other tokens, or more of this one. */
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
