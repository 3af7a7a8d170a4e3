import { Mutex } from '@nembra/controller-host';
import { ask } from './ask';
import type { ChainAccount, SentTransaction, SignedTransaction } from './types';

/** What outlasts the sandbox. It holds no secret; what is lost of it is found again. */
type State = {
  accounts: Record<string, ChainAccount>;
  /** By the transaction's id. */
  sent: Record<string, SentTransaction>;
  /** What each account held when the wallet was last told: raw amounts by asset. */
  held: Record<string, Record<string, string>>;
  /** The latest transactions for which the wallet has a name of its own, by that name. They outlast `sent`. */
  referred: Record<string, Pick<SignedTransaction, 'id' | 'validUntil'>>;
};

const mutex = new Mutex();
let known: State | undefined;

export async function readState(): Promise<State> {
  known ??= {
    accounts: {},
    sent: {},
    held: {},
    referred: {},
    ...(await ask<Partial<State> | null>('moxel_manageState', { operation: 'get', encrypted: false })),
  };
  return known;
}

/** `isUrgent`: resolves once it is on the disk. */
export function changeState(change: (state: State) => void, isUrgent = false): Promise<void> {
  return mutex.run(async () => {
    const newState = JSON.parse(JSON.stringify(await readState())) as State;
    change(newState);
    await ask('moxel_manageState', { operation: 'update', newState, encrypted: false, ...(isUrgent && { isUrgent }) });
    known = newState;
  });
}
