import { withTimeLimit } from '@nembra/controller-host';
import { readAmount } from '@nembra/primitives';
import { type SimulationResponse, simulateTransactions } from '@nembra/transaction-controller';
import { VORN_TOKEN_ABI } from '@nembra/vorn-protocol';
import { encodeFunctionData, type Hex } from 'viem';
import { SECOND } from '~/constants/time';
import { getSimulationConfig } from '~/core/Simulation';
import { VornExchangeError, type VornExchangeTransaction } from '~/util/vorn/exchange';
import type { VornExchangeContext } from './types';

const NO_ANSWER: SimulationResponse = { transactions: [] };
/** The user waits for this before each confirmation, which simulates the transaction once more. */
const TRIAL_MS = 5 * SECOND;

/**
 * Simulates the purchase before the user is asked. Only the exchange's code decides what it gives, so this detects an
 * exchange that takes the money for less than the minimum. Without an answer from the simulation service the purchase goes
 * on, and its confirmation says that it could not be tried out.
 */
export async function tryPurchase(
  { config, wallet }: VornExchangeContext,
  steps: readonly VornExchangeTransaction[],
  minimumRaw: bigint,
): Promise<void> {
  const data = encodeFunctionData({ abi: VORN_TOKEN_ABI, functionName: 'balanceOf', args: [wallet] });
  const look = { from: wallet, to: config.vornToken, data };
  const calls = steps.map(({ txParams }) => ({ from: wallet, to: txParams.to as Hex, data: txParams.data as Hex }));
  const request = { transactions: [look, ...calls, look], withDefaultBlockOverrides: true, getSimulationConfig };
  const trial = simulateTransactions(config.chainHex, request).catch(() => NO_ANSWER);
  const { transactions: results } = await withTimeLimit(trial, TRIAL_MS, () => NO_ANSWER);
  // The price has fallen below the minimum, or trading was just paused.
  if (results.some(({ error }) => error)) throw new VornExchangeError('QUOTE_EXPIRED', 'The purchase would fail');
  const [before, after] = [results[0], results[calls.length + 1]].map((result) => readAmount(result?.return));
  if (before !== undefined && after !== undefined && after - before < minimumRaw) {
    throw new VornExchangeError('UNFAIR_TRIAL', 'The VORN exchange would give less than it says');
  }
}
