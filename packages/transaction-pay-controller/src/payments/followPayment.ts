import { correctedNow } from '@nembra/controller-host';
import { projectLogger } from '../utils/log';
import { PayError } from './errors';

export type FollowOptions<Outcome> = {
  /** Asks once: returns the outcome, or undefined while there is none. A `PayError` ends the polling. */
  ask: () => Promise<Outcome | undefined>;
  signal: AbortSignal;
  /** The first pause; it grows to a minute for a slow payment. */
  intervalMs: number;
  /** After this time polling stops until the next start of the app. */
  limitMs?: number;
};

const LONGEST_PAUSE_MS = 60_000;
const DEFAULT_LIMIT_MS = 24 * 3_600_000;
/** The number of requests before the pauses grow. */
const EAGER_LOOKS = 120;

/**
 * Polls for the outcome of money that has left. A failed request says nothing about the payment, so on a time-out or
 * when the wallet closes the promise stays open: the payment is pending until the next start of the app.
 */
export function followPayment<Outcome>({
  ask,
  signal,
  intervalMs,
  limitMs = DEFAULT_LIMIT_MS,
}: FollowOptions<Outcome>): Promise<Outcome> {
  const startTime = correctedNow();
  return new Promise((resolve, reject) => {
    let looks = 0;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const stop = () => clearTimeout(timer);
    const look = async () => {
      looks += 1;
      try {
        const outcome = await ask();
        if (signal.aborted) return;
        if (outcome !== undefined) {
          signal.removeEventListener('abort', stop);
          resolve(outcome);
          return;
        }
      } catch (error) {
        if (signal.aborted) return;
        if (error instanceof PayError) {
          signal.removeEventListener('abort', stop);
          reject(error);
          return;
        }
        projectLogger('Failed to ask for a payment', error);
      }
      if (correctedNow() - startTime > limitMs) return;
      const pauseMs = intervalMs * Math.max(1, 2 ** Math.floor((looks - EAGER_LOOKS) / 10));
      timer = setTimeout(look, Math.min(pauseMs, Math.max(intervalMs, LONGEST_PAUSE_MS)));
    };
    signal.addEventListener('abort', stop);
    if (!signal.aborted) void look();
  });
}
