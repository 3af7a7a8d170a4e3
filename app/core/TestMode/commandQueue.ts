/*
 * Polls a local test server for commands and carries them out in order. Each command is offered to
 * the export step and both dispatchers, which ignore types that are not theirs. The promise of
 * `startCommandQueue` does not resolve, so code placed after an await of it would not run.
 */
import { wait } from '@nembra/controller-host';
import { ReduxService } from '~/core/redux/ReduxService';
import { getCommandQueueServerPortInApp } from '~/util/environment';
import { AppLogger } from '~/util/logger';
import { dispatchPerpsCommand, dispatchQrSyncCommand, type E2ECommand, E2ECommandTypes } from './commands';

const PAUSE_MS = 250;

/** Runs the commands of a test, one after the other, until the app ends. */
export async function startCommandQueue(): Promise<void> {
  for (;;) {
    for (const command of await fetchCommands()) {
      if (command.type === E2ECommandTypes.exportState) {
        // The error is caught here so that a failed export does not end the loop.
        await handleExportStateCommand().catch((error) => AppLogger.error(error, 'The state could not be exported'));
      }
      dispatchPerpsCommand(command);
      dispatchQrSyncCommand(command);
    }
    // Also pauses after a failed fetch, which would otherwise be repeated without a break.
    await wait(PAUSE_MS);
  }
}

/** Returns no commands if no test server is listening. */
async function fetchCommands(): Promise<E2ECommand[]> {
  try {
    const response = await fetch(getServerUrl('/commands'));
    // The await keeps a JSON error inside the `try`.
    return await response.json();
  } catch {
    return [];
  }
}

export async function handleExportStateCommand(): Promise<void> {
  const response = await fetch(getServerUrl('/exported-state'), {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(captureAppState()),
  });
  // `fetch` resolves on error statuses too, so they are checked here.
  if (!response.ok) throw new Error(`The command queue answered ${response.status}`);
}

/** Returns the app's whole state in JSON form. */
export function captureAppState(): { redux: object; engine: object } {
  const { engine, ...redux } = ReduxService.store.getState();
  // The round trip through JSON detaches the copy from the store and drops functions.
  return JSON.parse(JSON.stringify({ redux, engine: engine?.backgroundState ?? {} }));
}

const getServerUrl = (path: string) => `http://127.0.0.1:${getCommandQueueServerPortInApp()}${path}`;
