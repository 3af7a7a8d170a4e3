import { wait } from '@nembra/controller-host';
import { ApiRequestError } from '@nktkas/hyperliquid';
import { isOutcomeUnknown } from './actionOutcome';
import type { Trader } from './HyperLiquidSession';

/** When to look for what nobody has answered for: it may still be on its way. */
const LOOKUP_DELAYS_MS = [0, 500, 1_500];

/** Nobody can say whether an action was done. Whoever took that for a failure would do it twice. */
export class UnknownOutcomeError extends Error {
  override readonly name = 'UnknownOutcomeError';

  constructor(
    message: string,
    /** Under which the exchange keeps it, if it ever arrives. */
    readonly nonce: number,
    cause: unknown,
  ) {
    super(message, { cause });
  }
}

/**
 * Sends an action once. When its answer gets lost, `look` asks the exchange for its traces. Fails like the action when there
 * are none and never will be, and with an `UnknownOutcomeError` when that cannot be said.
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
    if (!isOutcomeUnknown(error) || nonce === undefined || nonce === before) throw error;
    let trace: Trace | undefined;
    try {
      trace = await lookRepeatedly(() => look(nonce));
      if (trace === undefined && !(await takeNonce(trader, nonce))) trace = await lookRepeatedly(() => look(nonce));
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
 * The exchange takes each nonce once. Gives true when an empty action has taken this one, so that what was sent under it
 * will never be done, however late it comes, and false when it had come before.
 */
async function takeNonce({ rollback }: Trader, nonce: number): Promise<boolean> {
  try {
    await rollback.noop({ nonce });
    return true;
  } catch (error) {
    if (error instanceof ApiRequestError && /nonce/i.test(error.message)) return false;
    throw error;
  }
}
