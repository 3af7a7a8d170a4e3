/*
 * Looks for the Engine before each wait, and the waits double: 1 + 2 + 4 + 8 + 16 = 31 seconds.
 */
import { wait } from '@nembra/controller-host';
import { EngineHolder } from '~/core/Engine/holder';

const FIRST_WAIT_MS = 1000;
const MAX_RETRIES = 5;

/** Waits until the Engine runs; rejects after 31 seconds. */
export async function whenEngineReady(): Promise<void> {
  for (let retry = 0; !EngineHolder.isRunning; retry++) {
    if (retry === MAX_RETRIES) throw new Error(`Engine did not become ready after ${MAX_RETRIES} retries`);
    await wait(FIRST_WAIT_MS * 2 ** retry);
  }
}
