/*
 * Wraps messenger calls in small objects, so that the hooks can use two controllers like ordinary
 * ones without holding a reference to them. Each view exposes just the picked members and keeps no
 * copy of any state. The nonce helper works on the transaction view and takes its lock only for a
 * moment.
 */
import { type Hex, toHex } from '@nembra/primitives';
import type { SmartTransactionsControllerMethods } from '@nembra/smart-transactions-controller';
import type { TransactionControllerMethods, TransactionControllerState } from '@nembra/transaction-controller';
import type { PublishHooksMessenger } from './types';

export type TransactionControllerView = Pick<
  TransactionControllerMethods,
  'approveTransactionsWithSameNonce' | 'getNonceLock' | 'isAtomicBatchSupported'
> & { readonly state: TransactionControllerState };

/** Gives the hooks the part of the transaction controller that they need. Every call goes through the messenger. */
export function getTransactionControllerView(messenger: PublishHooksMessenger): TransactionControllerView {
  return {
    // A getter, so each read asks for the current state; a plain property would freeze the state
    // at the time the view was made.
    get state() {
      return messenger.call('TransactionController:getState');
    },
    approveTransactionsWithSameNonce: (...args) =>
      messenger.call('TransactionController:approveTransactionsWithSameNonce', ...args),
    getNonceLock: (...args) => messenger.call('TransactionController:getNonceLock', ...args),
    isAtomicBatchSupported: (...args) => messenger.call('TransactionController:isAtomicBatchSupported', ...args),
  };
}

export type SmartTransactionsView = Pick<
  SmartTransactionsControllerMethods,
  'getFees' | 'setStatusRefreshInterval' | 'submitSignedTransactions'
>;

export function getSmartTransactionsController(messenger: PublishHooksMessenger): SmartTransactionsView {
  return {
    // Being async, this turns an error thrown by the messenger call itself into a rejected
    // promise.
    getFees: async (...args) => messenger.call('SmartTransactionsController:getFees', ...args),
    setStatusRefreshInterval: (...args) =>
      messenger.call('SmartTransactionsController:setStatusRefreshInterval', ...args),
    submitSignedTransactions: async (...args) =>
      messenger.call('SmartTransactionsController:submitSignedTransactions', ...args),
  };
}

/** Returns the account's next nonce without reserving it. */
export async function getNextNonce(
  { getNonceLock }: Pick<TransactionControllerView, 'getNonceLock'>,
  address: Hex,
  networkClientId: string,
): Promise<Hex> {
  const { nextNonce, releaseLock } = await getNonceLock(address, networkClientId);
  // Released at once, since the nonce is only looked at. Two calls in a row may therefore both get
  // 7, returned as `0x7`, until a transaction takes it.
  releaseLock();
  return toHex(nextNonce);
}
