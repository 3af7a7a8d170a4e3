import type { AcceptResultCallbacks } from '@nembra/approval-controller';
import type { GasFeeData } from '@nembra/gas-fee-controller';
import type { Hex } from '@nembra/primitives';
import type { TransactionControllerMessenger } from '../messenger';
import type { GetSimulationConfig } from '../simulation/simulateTransactions';
import type {
  AddTransactionOptions,
  AddTransactionResult,
  CallCost,
  GasEstimate,
  TransactionBatchMeta,
  TransactionBatchRequest,
  TransactionMeta,
  TransactionParams,
} from '../types';

/** Publishes the signed calls of a batch together. If it returns no results, the controller sends them itself. */
export type PublishBatchHook = (request: PublishBatchRequest) => Promise<PublishBatchResult>;
export type PublishBatchRequest = { from: Hex; networkClientId: string; transactions: SignedBatchCall[] };
export type SignedBatchCall = { id: string; params: TransactionParams; signedTx: Hex };
export type PublishBatchResult = { results: { transactionHash: Hex }[] } | undefined;

/** The controller's operations that batches need. */
export type BatchContext = {
  /** A given cost is signed as it is, without a new estimate. */
  addTransaction: (
    params: TransactionParams,
    options: AddTransactionOptions,
    cost?: CallCost,
  ) => Promise<AddTransactionResult>;
  /** Returns false when another batch has or had the id. */
  claimBatchId: (batchId: Hex) => boolean;
  estimateGas: (params: TransactionParams, networkClientId: string) => Promise<GasEstimate>;
  getGasFeeEstimates: (request: { networkClientId: string }) => Promise<GasFeeData>;
  getSimulationConfig: GetSimulationConfig;
  getTransaction: (transactionId: string) => TransactionMeta | undefined;
  isSimulationEnabled: () => boolean;
  messenger: TransactionControllerMessenger;
  publicKeyEIP7702: string | undefined;
  publishBatchHook: PublishBatchHook | undefined;
  request: TransactionBatchRequest;
  /** Ends a batch that will send no further call. */
  stopBatch: (batchId: Hex, error: unknown) => void;
  /** Signs the stored transaction again and returns the new signed data. */
  signTransaction: (transactionMeta: TransactionMeta) => Promise<Hex | undefined>;
  updateBatches: (change: (batches: TransactionBatchMeta[]) => TransactionBatchMeta[]) => void;
  /** Fills in the gas limit and the fees of a new transaction. Changes the given record and stores nothing. */
  updateGasProperties: (transactionMeta: TransactionMeta) => Promise<void>;
  updateTransaction: (transactionId: string, change: (transactionMeta: TransactionMeta) => void) => TransactionMeta;
};

export type ApprovalResult = { resultCallbacks?: AcceptResultCallbacks } | undefined;
