import type { TraceFunction } from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import type { PublishBatchHook } from './batch/types';
import type { GetSavedGasFees } from './gas/updateGasFees';
import type { TransactionControllerMessenger } from './messenger';
import type { GetSimulationConfig } from './simulation/simulateTransactions';
import type { PublishHook, TransactionControllerState, TransactionMeta } from './types';

export type TransactionHooks = {
  /** Asked before the tracker looks at a pending transaction; false leaves it to whoever published it. */
  beforeCheckPendingTransaction?: (transactionMeta: TransactionMeta) => Promise<boolean> | boolean;
  /** May still change an approved transaction, as when its data holds a signature that is made last. */
  beforeSign?: (request: {
    transactionMeta: TransactionMeta;
  }) => Promise<{ updateTransaction?: (transactionMeta: TransactionMeta) => void } | undefined>;
  publish?: PublishHook;
  publishBatch?: PublishBatchHook;
};

export type TransactionControllerOptions = {
  messenger: TransactionControllerMessenger;
  state?: Partial<TransactionControllerState>;
  /** Leaves the details of swaps to others. */
  disableSwaps?: boolean;
  /** Resolves once the present state is on disk. No money leaves before its record is. */
  flush?: () => Promise<void>;
  getSavedGasFees?: GetSavedGasFees;
  getSimulationConfig?: GetSimulationConfig;
  hooks?: TransactionHooks;
  /** Whether new estimates may change the fees of a record that the user has not approved yet. */
  isAutomaticGasFeeUpdateEnabled?: (transactionMeta: TransactionMeta) => boolean;
  /** Whether a token may pay the fee of the transaction. */
  isEIP7702GasFeeTokensEnabled?: (transactionMeta: TransactionMeta) => Promise<boolean>;
  /** Whether it is told that a sender has never paid an address before. */
  isFirstTimeInteractionEnabled?: () => boolean;
  /** The user's choice: off, nothing is sent to the simulation service. */
  isSimulationEnabled?: () => boolean;
  /** The key that signs the contracts to which accounts may delegate. */
  publicKeyEIP7702?: Hex;
  trace?: TraceFunction;
};
