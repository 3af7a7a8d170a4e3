import type { AccountsControllerActions } from '@nembra/accounts-controller';
import type { ApprovalControllerActions, ApprovalControllerEvents } from '@nembra/approval-controller';
import type { Messenger } from '@nembra/controller-host';
import type { DelegationControllerActions } from '@nembra/delegation-controller';
import type { KeyringControllerActions } from '@nembra/keyring-controller';
import type { NetworkControllerActions } from '@nembra/network-controller';
import type { PredictControllerActions } from '@nembra/predict-controller';
import type { PreferencesControllerActions } from '@nembra/preferences-controller';
import type { SmartTransactionsControllerActions } from '@nembra/smart-transactions-controller';
import type { TransactionControllerActions } from '@nembra/transaction-controller';
import type { TransactionPayControllerActions } from '@nembra/transaction-pay-controller';

/**
 * The messenger of the app's part of the transaction controller: its options, and the hooks that publish through
 * relays.
 */
export type PublishHooksMessenger = Messenger<
  'TransactionControllerInit',
  | AccountsControllerActions
  | ApprovalControllerActions
  | DelegationControllerActions
  | KeyringControllerActions
  | NetworkControllerActions
  | PredictControllerActions
  | PreferencesControllerActions
  | SmartTransactionsControllerActions
  | TransactionControllerActions
  | TransactionPayControllerActions,
  ApprovalControllerEvents
>;
