import { wait } from '@nembra/controller-host';

const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 30_000;

/** Repeats what the network may refuse, ever more rarely, until it is done or no longer wanted. Never fails. */
export async function keepTrying(work: () => Promise<unknown>, isWanted: () => boolean): Promise<void> {
  for (let pauseMs = FIRST_PAUSE_MS; isWanted(); pauseMs = Math.min(pauseMs * 2, LONGEST_PAUSE_MS)) {
    try {
      await work();
      return;
    } catch (error) {
      // The client has forgotten what this is about, and will not remember.
      if (/No matching key/.test(String(error))) return;
      await wait(pauseMs);
    }
  }
}
