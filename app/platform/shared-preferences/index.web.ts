/*
 * Keeps each preference as a text in a folder on the simulated phone's disk. All calls pass
 * through one promise chain, so a read sees the writes requested before it.
 */
import { diskFolder } from '~/platform/simulated-phone';
import type { SharedPreferences } from './types';

export type { SharedPreferences } from './types';

const folder = diskFolder('preferences');

let lastChange: Promise<unknown> = Promise.resolve();

export const sharedPreferences: SharedPreferences = {
  write: (key, value) => inTurn(() => folder.write(key, value)),
  readAll: () =>
    inTurn(async () => {
      const entries = (await folder.names()).map(async (key) => [key, (await folder.read(key)) ?? ''] as const);
      return Object.fromEntries(await Promise.all(entries));
    }),
  remove: (key) => inTurn(() => folder.remove(key)),
};

function inTurn<Result>(action: () => Promise<Result>): Promise<Result> {
  const turn = lastChange.then(action);
  // The caller gets the failure through `turn`. The chain continues from a caught copy, since
  // otherwise one failed action would reject all later ones.
  lastChange = turn.catch(() => undefined);
  return turn;
}
