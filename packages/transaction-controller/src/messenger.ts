import type { AccountsControllerActions } from '@nembra/accounts-controller';
import type { ApprovalControllerActions } from '@nembra/approval-controller';
import type { EventsOf, Messenger } from '@nembra/controller-host';
import type { GasFeeControllerActions } from '@nembra/gas-fee-controller';
import type { KeyringControllerActions } from '@nembra/keyring-controller';
import type { NetworkControllerActions, NetworkControllerEvents } from '@nembra/network-controller';
import type { RemoteFeatureFlagControllerActions } from '@nembra/remote-feature-flag-controller';
import type { TransactionControllerActions, TransactionControllerEvents } from './types';

/** Pushed by the account-activity service when a transaction of one of the user's accounts changes. */
export type AccountActivityEvents = EventsOf<
  'AccountActivityService',
  { transactionUpdated: [update: { chain: string }] }
>;

/** The controller's own actions and events, and those of others that it uses. */
export type TransactionControllerMessenger = Messenger<
  'TransactionController',
  | TransactionControllerActions
  | AccountsControllerActions
  | ApprovalControllerActions
  | GasFeeControllerActions
  | KeyringControllerActions
  | NetworkControllerActions
  | RemoteFeatureFlagControllerActions,
  TransactionControllerEvents | NetworkControllerEvents | AccountActivityEvents
>;
