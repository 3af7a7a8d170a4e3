import { Mutex } from '@nembra/controller-host';
import { ask } from './ask';
import type { ChainAccount, SentTransaction, SignedTransaction } from './types';

/** The stored state. It contains no secrets, and can be rebuilt if it is lost. */
type State = {
  accounts: Record<string, ChainAccount>;
  /** By transaction id. */
  sent: Record<string, SentTransaction>;
  /** Each account's balances in the last report to the wallet: raw amounts by asset. */
  held: Record<string, Record<string, string>>;
  /**
   * The latest transactions, by the wallet's reference or their own id. They are kept longer than `sent`, since an equal
   * payment must not be the same transaction.
   */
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

/** `isUrgent`: resolves only once the state is stored. */
export function changeState(change: (state: State) => void, isUrgent = false): Promise<void> {
  return mutex.run(async () => {
    const newState = JSON.parse(JSON.stringify(await readState())) as State;
    change(newState);
    await ask('moxel_manageState', { operation: 'update', newState, encrypted: false, ...(isUrgent && { isUrgent }) });
    known = newState;
  });
}
