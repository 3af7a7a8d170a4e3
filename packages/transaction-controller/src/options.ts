import type { TraceFunction } from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import type { PublishBatchHook } from './batch/types';
import type { GetSavedGasFees } from './gas/updateGasFees';
import type { TransactionControllerMessenger } from './messenger';
import type { GetSimulationConfig } from './simulation/simulateTransactions';
import type {
  GasFeeToken,
  PublishHook,
  PublishHookResult,
  TransactionBatchRequest,
  TransactionControllerState,
  TransactionMeta,
} from './types';

export type TransactionHooks = {
  /** Called before the tracker checks a pending transaction. Return false when the publisher follows it itself. */
  beforeCheckPendingTransaction?: (transactionMeta: TransactionMeta) => Promise<boolean> | boolean;
  /**
   * May still change an approved transaction, for example to add a signature to its data, or have it sent by other
   * means.
   */
  beforeSign?: (request: {
    transactionMeta: TransactionMeta;
  }) => Promise<{ updateTransaction?: (transactionMeta: TransactionMeta) => void } | undefined>;
  /**
   * Returns true when the publish hook will sign the transaction in its own form: a second signed form could be paid
   * as well. Return a promise only if somebody has to be asked: the transaction gets its nonce meanwhile.
   */
  isSignedByPublishHook?: (transactionMeta: TransactionMeta) => boolean | Promise<boolean>;
  /** Whether an approved transaction of an earlier run may still be signed later. If not, it fails. */
  mayAwaitSigner?: (transactionMeta: TransactionMeta) => boolean;
  publish?: PublishHook;
  publishBatch?: PublishBatchHook;
  /**
   * Returns false when `publishBatch` would not take the batch. Its calls are then signed and sent one after the
   * other.
   */
  canPublishBatch?: (request: TransactionBatchRequest) => Promise<boolean>;
  /**
   * Waits for the end of a transaction that an earlier run gave to a relay. Returns a hash, or none when the
   * controller has to publish it itself. Throws only once it can no longer be mined.
   */
  resumeRelayed?: (transactionMeta: TransactionMeta, rawTx: Hex) => Promise<PublishHookResult>;
  /** Ends all waits. */
  stop?: () => void;
};

export type TransactionControllerOptions = {
  messenger: TransactionControllerMessenger;
  state?: Partial<TransactionControllerState>;
  /** Leaves out the swap details, which another controller handles. */
  disableSwaps?: boolean;
  /** Resolves once the current state is on disk. A transaction is published only after that. */
  flush?: () => Promise<void>;
  getSavedGasFees?: GetSavedGasFees;
  getSimulationConfig?: GetSimulationConfig;
  hooks?: TransactionHooks;
  /** Whether new estimates may change the fees of a record that the user has not approved yet. */
  isAutomaticGasFeeUpdateEnabled?: (transactionMeta: TransactionMeta) => boolean;
  /** Whether a relay may send the transaction for the account and be paid in a token. */
  isEIP7702GasFeeTokensEnabled?: (transactionMeta: TransactionMeta) => Promise<boolean>;
  /** Whether a relay takes the transaction together with one that pays it in a token. */
  isGasFeeBundleEnabled?: (transactionMeta: TransactionMeta) => Promise<boolean>;
  /** Whether a sponsor pays the fee, so that a relay sends the transaction. */
  isGasFeeSponsored?: (transactionMeta: TransactionMeta) => Promise<boolean>;
  /** Whether a fee in a token is in proportion to the network's own fee. */
  isGasFeeTokenFair?: (gasFeeToken: GasFeeToken, transactionMeta: TransactionMeta) => boolean;
  /** Whether the user is warned when the sender has never paid an address before. */
  isFirstTimeInteractionEnabled?: () => boolean;
  /** The user's setting. When it is off, nothing is sent to the simulation service. */
  isSimulationEnabled?: () => boolean;
  /** The key that signs the contracts to which accounts may delegate. */
  publicKeyEIP7702?: Hex;
  trace?: TraceFunction;
};
