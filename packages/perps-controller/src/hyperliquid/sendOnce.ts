import { wait } from '@nembra/controller-host';
import { ApiRequestError } from '@nktkas/hyperliquid';
import { isOutcomeUnknown } from './actionOutcome';
import type { Trader } from './HyperLiquidSession';

/** Delays before each look for an action whose answer was lost: it may still arrive. */
const LOOKUP_DELAYS_MS = [0, 500, 1_500];

/** Thrown when it is unknown whether an action was executed. Treating this as a failure could execute it twice. */
export class UnknownOutcomeError extends Error {
  override readonly name = 'UnknownOutcomeError';

  constructor(
    message: string,
    /** The nonce under which the exchange stores the action, if it ever arrives. */
    readonly nonce: number,
    cause: unknown,
  ) {
    super(message, { cause });
  }
}

/**
 * Sends an action once. If its answer is lost, `look` searches the exchange for it. Throws the original error when the
 * action was not and can no longer be executed, and an `UnknownOutcomeError` when that is not known.
 */
export async function sendOnce<Answer, Trace>(
  trader: Trader,
  { act, look, unknown }: { act(): Promise<Answer>; look(nonce: number): Promise<Trace | undefined>; unknown: string },
): Promise<Answer | Trace> {
  const before = trader.getLastNonce();
  try {
    return await act();
  } catch (error) {
    const nonce = trader.getLastNonce();
    // Android may send a request twice. The exchange has then taken the first copy, and its refusal is for the second.
    const isTaken = isNonceUsed(error);
    if (!(isTaken || isOutcomeUnknown(error)) || nonce === undefined || nonce === before) throw error;
    let trace: Trace | undefined;
    try {
      trace = await lookRepeatedly(() => look(nonce));
      if (trace === undefined && !isTaken && !(await takeNonce(trader, nonce)))
        trace = await lookRepeatedly(() => look(nonce));
    } catch (cause) {
      throw new UnknownOutcomeError(unknown, nonce, cause);
    }
    if (trace === undefined) throw error;
    return trace;
  }
}

async function lookRepeatedly<Trace>(look: () => Promise<Trace | undefined>): Promise<Trace | undefined> {
  let failure: { error: unknown } | undefined;
  for (const delayMs of LOOKUP_DELAYS_MS) {
    if (delayMs) await wait(delayMs);
    try {
      const trace = await look();
      if (trace !== undefined) return trace;
      failure = undefined;
    } catch (error) {
      failure = { error };
    }
  }
  if (failure) throw failure.error;
  return undefined;
}

/**
 * The exchange accepts each nonce once, so an empty action with the same nonce blocks a late one. Returns false if the
 * nonce was used already, which means that the action has arrived.
 */
async function takeNonce({ rollback }: Trader, nonce: number): Promise<boolean> {
  try {
    await rollback.noop({ nonce });
    return true;
  } catch (error) {
    if (isNonceUsed(error)) return false;
    throw error;
  }
}

/** Whether the exchange refused an action because it had taken another one with the same nonce. */
export const isNonceUsed = (error: unknown): boolean =>
  error instanceof ApiRequestError && /nonce/i.test(error.message);
