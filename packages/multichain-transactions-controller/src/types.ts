import type { AccountsControllerActions, AccountsControllerEvents } from '@nembra/accounts-controller';
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  EventsOf,
  Messenger,
} from '@nembra/controller-host';
import type { KeyringControllerActions } from '@nembra/keyring-controller';
import type { KeyringTransaction } from '@nembra/keyring-records';
import type { MoxelControllerActions } from '@nembra/moxel-utils';
import type { CaipChainId } from '@nembra/primitives';

export type TransactionStateEntry = {
  /** Newest first. */
  transactions: KeyringTransaction[];
  /** Where the Moxel's next page starts; null after an update that the Moxel sent by itself. */
  next: string | null;
  /** In milliseconds. */
  lastUpdated: number;
};

/** How far an account's history is known without a gap. */
export type KnownHistory = {
  /** The id of the newest transaction on the chain when the first page was last read. */
  newest?: string;
  /** No transaction since this time is missing. In seconds. */
  since: number;
  /** Where the Moxel's older transactions start; null if there are none. */
  next: string | null;
};

export type MultichainTransactionsControllerState = {
  /** By account id, then by chain. */
  nonEvmTransactions: { [accountId: string]: { [chainId: CaipChainId]: TransactionStateEntry } };
  /** By account id. An account whose Moxel has not answered yet has none. */
  knownHistories: { [accountId: string]: KnownHistory };
};

export type MultichainTransactionsControllerMethods = {
  /** Fetches the transactions from the account's Moxel. It never throws: without an answer, the known ones stay. */
  updateTransactionsForAccount(accountId: string): Promise<void>;
  /** Fetches the next older transactions, if there are any. Throws if the Moxel does not answer. */
  loadOlderTransactions(accountId: string): Promise<void>;
};

export type MultichainTransactionsControllerActions =
  | ControllerGetStateAction<'MultichainTransactionsController', MultichainTransactionsControllerState>
  | ActionsOf<'MultichainTransactionsController', MultichainTransactionsControllerMethods>;

export type MultichainTransactionsControllerEvents =
  | ControllerStateChangeEvent<'MultichainTransactionsController', MultichainTransactionsControllerState>
  | EventsOf<
      'MultichainTransactionsController',
      {
        transactionSubmitted: [transaction: KeyringTransaction];
        transactionConfirmed: [transaction: KeyringTransaction];
      }
    >;

type AllowedActions = Extract<
  AccountsControllerActions | KeyringControllerActions | MoxelControllerActions,
  {
    type: 'AccountsController:listMultichainAccounts' | 'KeyringController:getState' | 'MoxelController:handleRequest';
  }
>;
type AllowedEvents = Extract<
  AccountsControllerEvents,
  {
    type:
      | 'AccountsController:accountAdded'
      | 'AccountsController:accountRemoved'
      | 'AccountsController:accountTransactionsUpdated';
  }
>;

export type MultichainTransactionsControllerMessenger = Messenger<
  'MultichainTransactionsController',
  MultichainTransactionsControllerActions | AllowedActions,
  MultichainTransactionsControllerEvents | AllowedEvents
>;
