import { correctedNow } from '@nembra/controller-host';
import { projectLogger } from '../utils/log';
import { PayError } from './errors';

export type FollowOptions<Outcome> = {
  /** Looks once: the outcome, or nothing while there is none. A `PayError` ends the wait. */
  ask: () => Promise<Outcome | undefined>;
  signal: AbortSignal;
  /** The pause at first; it grows to a minute for a payment that takes long. */
  intervalMs: number;
  /** So long it is asked for; then again after the next start of the app. */
  limitMs?: number;
};

const LONGEST_PAUSE_MS = 60_000;
const DEFAULT_LIMIT_MS = 24 * 3_600_000;
/** So many looks at the first pace. */
const EAGER_LOOKS = 120;

/**
 * Asks again and again what became of money that has left. A failure to ask says nothing of the payment, and neither do
 * silence and the end of the wallet: then the promise stays open, and the payment is under way until the app starts again.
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
