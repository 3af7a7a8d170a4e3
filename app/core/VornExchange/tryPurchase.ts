import { readAmount } from '@nembra/primitives';
import { SimulationUnsupportedError, simulateTransactions } from '@nembra/transaction-controller';
import { VORN_TOKEN_ABI } from '@nembra/vorn-protocol';
import { encodeFunctionData, type Hex } from 'viem';
import { getSimulationConfig } from '~/core/Simulation';
import { VornExchangeError, type VornExchangeTransaction } from '~/util/vorn/exchange';
import type { VornExchangeContext } from './types';

/**
 * Simulates the purchase before the user is asked. Only the exchange's code decides what it gives, so this detects an
 * exchange that takes the money for less than the minimum. Some chains have no simulation service.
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
  const trial = await simulateTransactions(config.chainHex, request).catch((error) => {
    if (error instanceof SimulationUnsupportedError) return undefined;
    throw new VornExchangeError('NO_TRIAL', 'The purchase could not be tried out');
  });
  if (!trial) return;
  const { transactions: results } = trial;
  // The price has fallen below the minimum, or trading was just paused.
  if (results.some(({ error }) => error)) throw new VornExchangeError('QUOTE_EXPIRED', 'The purchase would fail');
  const [before, after] = [results[0], results[calls.length + 1]].map((result) => readAmount(result?.return));
  if (before === undefined || after === undefined) {
    throw new VornExchangeError('NO_TRIAL', 'The trial of the purchase tells nothing');
  }
  if (after - before < minimumRaw) {
    throw new VornExchangeError('UNFAIR_TRIAL', 'The VORN exchange would give less than it says');
  }
}
