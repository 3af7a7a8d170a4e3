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

export type MultichainTransactionsControllerState = {
  /** By account id, then by chain. */
  nonEvmTransactions: { [accountId: string]: { [chainId: CaipChainId]: TransactionStateEntry } };
};

export type MultichainTransactionsControllerMethods = {
  /** Fetches the transactions from the account's Moxel. It never throws: without an answer, the known ones stay. */
  updateTransactionsForAccount(accountId: string): Promise<void>;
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
