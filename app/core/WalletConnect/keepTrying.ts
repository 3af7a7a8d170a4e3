import { wait } from '@nembra/controller-host';

const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 30_000;

/** Repeats a request with growing pauses, until it succeeds or is no longer wanted. Never fails. */
export async function keepTrying(work: () => Promise<unknown>, isWanted: () => boolean): Promise<void> {
  for (let pauseMs = FIRST_PAUSE_MS; isWanted(); pauseMs = Math.min(pauseMs * 2, LONGEST_PAUSE_MS)) {
    try {
      await work();
      return;
    } catch (error) {
      // The client has deleted the record, so no attempt can succeed.
      if (/No matching key/.test(String(error))) return;
      await wait(pauseMs);
    }
  }
}
