import type { TraceFunction } from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import type { PublishBatchHook } from './batch/types';
import type { GetSavedGasFees } from './gas/updateGasFees';
import type { TransactionControllerMessenger } from './messenger';
import type { AskedCall } from './pending/sentMeanwhile';
import type { GetSimulationConfig } from './simulation/simulateTransactions';
import type {
  GasFeeToken,
  PublishHook,
  TransactionBatchRequest,
  TransactionControllerState,
  TransactionMeta,
} from './types';

export type RelayedCallsRequest = { chainId: Hex; from: Hex; networkClientId: string; after: Hex };

export type TransactionHooks = {
  /** Asked before the tracker looks at a pending transaction; false leaves it to whoever published it. */
  beforeCheckPendingTransaction?: (transactionMeta: TransactionMeta) => Promise<boolean> | boolean;
  /**
   * May still change an approved transaction, as when its data holds a signature that is made last, or have it sent by
   * other means.
   */
  beforeSign?: (request: {
    transactionMeta: TransactionMeta;
  }) => Promise<{ updateTransaction?: (transactionMeta: TransactionMeta) => void } | undefined>;
  /**
   * True when the publish hook will sign the transaction in a form of its own: no ordinary one may exist beside it, or
   * both could be paid. Fails when the fee cannot be paid as it was approved.
   */
  isSignedByPublishHook?: (transactionMeta: TransactionMeta) => Promise<boolean>;
  /**
   * Whether an approved transaction of an earlier run still makes sense when its owner signs it later. Else it has
   * failed.
   */
  mayAwaitSigner?: (transactionMeta: TransactionMeta) => boolean;
  /**
   * The calls that relays have made for the sender since a block, but for those that this phone has asked for. They use none
   * of the sender's nonces.
   */
  findRelayedCalls?: (request: RelayedCallsRequest) => Promise<readonly AskedCall[]>;
  publish?: PublishHook;
  publishBatch?: PublishBatchHook;
  /** False where `publishBatch` would not take the batch. Its calls are then signed one after the other, as they go out. */
  canPublishBatch?: (request: TransactionBatchRequest) => Promise<boolean>;
  /**
   * Waits for the end of what an earlier run gave to a relay. Gives a hash, or none when the controller is to publish it
   * itself, and fails only once it cannot arrive any more.
   */
  resumeRelayed?: PublishHook;
  /** Ends all waiting. */
  stop?: () => void;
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
  /** Whether a relay may send the transaction for the account and be paid in a token. */
  isEIP7702GasFeeTokensEnabled?: (transactionMeta: TransactionMeta) => Promise<boolean>;
  /** Whether a relay takes the transaction together with one that pays it in a token. */
  isGasFeeBundleEnabled?: (transactionMeta: TransactionMeta) => Promise<boolean>;
  /** Whether somebody else pays the fee, so that a relay sends the transaction. */
  isGasFeeSponsored?: (transactionMeta: TransactionMeta) => Promise<boolean>;
  /** Whether the price of a fee in a token is in proportion to what the network takes. */
  isGasFeeTokenFair?: (gasFeeToken: GasFeeToken, transactionMeta: TransactionMeta) => boolean;
  /** Whether it is told that a sender has never paid an address before. */
  isFirstTimeInteractionEnabled?: () => boolean;
  /** The user's choice: off, nothing is sent to the simulation service. */
  isSimulationEnabled?: () => boolean;
  /** The key that signs the contracts to which accounts may delegate. */
  publicKeyEIP7702?: Hex;
  trace?: TraceFunction;
};
