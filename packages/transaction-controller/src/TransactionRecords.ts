import { BaseController, type TraceFunction, traceFallback } from '@nembra/controller-host';
import { type Hex, isSameHex } from '@nembra/primitives';
import { produce } from 'immer';
import type { TransactionControllerMessenger } from './messenger';
import type { TransactionControllerOptions, TransactionHooks } from './options';
import { getBalanceChanges } from './simulation/getBalanceChanges';
import type { GetSimulationConfig } from './simulation/simulateTransactions';
import {
  type TransactionControllerState,
  type TransactionMeta,
  type TransactionSearch,
  TransactionStatus,
} from './types';
import { getSubmitHistoryLimit, getTransactionHistoryLimit } from './utils/flags';
import { addToSubmitHistory, searchTransactions, trimTransactionsForState } from './utils/history';
import { projectLogger } from './utils/log';
import { normalizeTransactionParams, validateTransactionParams } from './utils/params';

const shown = { persist: true, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true };
const metadata = {
  transactions: shown,
  transactionBatches: shown,
  methodData: shown,
  lastFetchedBlockNumbers: { ...shown, usedInUi: false },
  // Names the nodes that were used, and the address of a private one may hold its key.
  submitHistory: { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: false },
  swapsTransactions: shown,
};

export const getDefaultTransactionControllerState = (): TransactionControllerState => ({
  transactions: [],
  transactionBatches: [],
  methodData: {},
  lastFetchedBlockNumbers: {},
  submitHistory: [],
  swapsTransactions: {},
});

export type UpdateTransactionRequest = {
  transactionId: string;
  skipValidation?: boolean;
  skipResimulateCheck?: boolean;
};

/** The list of transactions and what every operation on it shares: finding, changing, trimming and simulating. */
export abstract class TransactionRecords extends BaseController<
  'TransactionController',
  TransactionControllerState,
  TransactionControllerMessenger
> {
  protected readonly hooks: TransactionHooks;
  protected readonly getSimulationConfig: GetSimulationConfig;
  protected readonly isSimulationEnabled: () => boolean;
  protected readonly trace: TraceFunction;

  constructor({
    messenger,
    state,
    getSimulationConfig = () => undefined,
    hooks = {},
    isSimulationEnabled = () => false,
    trace = traceFallback,
  }: TransactionControllerOptions) {
    super({
      name: 'TransactionController',
      metadata,
      messenger,
      state: { ...getDefaultTransactionControllerState(), ...state },
    });
    this.getSimulationConfig = getSimulationConfig;
    this.hooks = hooks;
    this.isSimulationEnabled = isSimulationEnabled;
    this.trace = trace;
  }

  getTransactions(search: TransactionSearch = {}): TransactionMeta[] {
    return searchTransactions(this.state.transactions, search);
  }

  /** Replaces the record with the same id; the note is for the logs. */
  updateTransaction(transactionMeta: TransactionMeta, note: string): void {
    projectLogger(note, transactionMeta.id);
    this.updateTransactionInternal({ transactionId: transactionMeta.id, skipValidation: true }, () => transactionMeta);
  }

  protected getTransaction = (transactionId: string): TransactionMeta | undefined =>
    this.state.transactions.find(({ id }) => id === transactionId);

  protected getTransactionOrThrow(
    transactionId: string,
    message = 'Cannot update transaction as no transaction metadata found',
  ): TransactionMeta {
    const transaction = this.getTransaction(transactionId);
    if (!transaction) throw new Error(message);
    return transaction;
  }

  /** Changes one record: all of it, or nothing when the change fails or leaves parameters that make no transaction. */
  protected updateTransactionInternal(
    { transactionId, skipValidation, skipResimulateCheck }: UpdateTransactionRequest,
    change: (transactionMeta: TransactionMeta) => TransactionMeta | undefined,
  ): TransactionMeta {
    const index = this.state.transactions.findIndex(({ id }) => id === transactionId);
    const previous = this.state.transactions[index];
    if (!previous) throw new Error(`Cannot update transaction as ID not found - ${transactionId}`);
    const changed = produce(previous, change);
    const next = skipValidation ? changed : withValidParams(changed);
    this.update((state) => {
      state.transactions[index] = next;
    });

    if (!skipResimulateCheck && this.isSimulationEnabled()) {
      const { resimulate, blockTime } = shouldResimulate(previous, next);
      if (resimulate) {
        this.updateSimulationData(next, { blockTime }).catch((error) => {
          projectLogger('Error during re-simulation', error);
        });
      }
    }
    return next;
  }

  protected addTransactionRecord(transactionMeta: TransactionMeta): void {
    this.update((state) => {
      state.transactions = this.trim([...state.transactions, transactionMeta]);
    });
  }

  protected deleteTransactionRecord(transactionId: string): void {
    this.update((state) => {
      state.transactions = this.trim(state.transactions.filter(({ id }) => id !== transactionId));
    });
  }

  protected trim(transactions: TransactionMeta[]): TransactionMeta[] {
    return trimTransactionsForState(transactions, getTransactionHistoryLimit({ messenger: this.messenger }));
  }

  protected updateSubmitHistory(
    { chainId, networkClientId, origin, txParams }: TransactionMeta,
    { hash, rawTransaction }: { hash: Hex; rawTransaction: Hex },
  ): void {
    const { networkConfigurationsByChainId } = this.messenger.call('NetworkController:getState');
    const endpoint = networkConfigurationsByChainId[chainId]?.rpcEndpoints.find(
      (candidate) => candidate.networkClientId === networkClientId,
    );
    const entry = {
      chainId,
      hash,
      networkType: endpoint?.name ?? networkClientId,
      networkUrl: endpoint?.url,
      origin,
      rawTransaction,
      time: Date.now(),
      transaction: txParams,
    };
    const limit = getSubmitHistoryLimit({ messenger: this.messenger });
    this.update((state) => {
      state.submitHistory = addToSubmitHistory(state.submitHistory, entry, limit);
    });
  }

  /** Finds out what the transaction would do, and notes it on the record if that is still the one that was asked about. */
  protected async updateSimulationData(
    transactionMeta: TransactionMeta,
    { blockTime }: { blockTime?: number } = {},
  ): Promise<void> {
    if (!this.isSimulationEnabled()) return;
    const { id, chainId, networkClientId, nestedTransactions, txParams } = transactionMeta;
    const { simulationData, gasUsed, simulationRevert } = await getBalanceChanges({
      blockTime,
      chainId,
      getSimulationConfig: this.getSimulationConfig,
      messenger: this.messenger,
      nestedTransactions,
      networkClientId,
      txParams,
    });
    const current = this.getTransaction(id);
    if (!current || hasOtherEffect(current, transactionMeta)) return;
    this.updateTransactionInternal({ transactionId: id, skipValidation: true, skipResimulateCheck: true }, (draft) => {
      draft.simulationData = simulationData;
      if (gasUsed) draft.gasUsed = gasUsed;
      if (simulationRevert !== undefined) draft.revert = { ...draft.revert, simulation: simulationRevert };
      return undefined;
    });
  }
}

function withValidParams(transactionMeta: TransactionMeta): TransactionMeta {
  const txParams = normalizeTransactionParams(transactionMeta.txParams);
  validateTransactionParams(txParams, transactionMeta.chainId);
  return { ...transactionMeta, txParams };
}

function hasOtherEffect({ txParams: left }: TransactionMeta, { txParams: right }: TransactionMeta): boolean {
  return (
    !(isSameHex(left.from, right.from) && (left.to ?? '') === (right.to ?? '')) ||
    (left.data ?? '0x') !== (right.data ?? '0x') ||
    BigInt(left.value ?? '0x0') !== BigInt(right.value ?? '0x0')
  );
}

// A contract may behave well until just after the user has looked.
const LATER_SECONDS = 20 * 12;

function shouldResimulate(
  previous: TransactionMeta,
  next: TransactionMeta,
): { resimulate: boolean; blockTime?: number } {
  if (next.status !== TransactionStatus.unapproved) return { resimulate: false };
  if (hasOtherEffect(previous, next)) return { resimulate: true };
  const isNowMalicious = ({ securityAlertResponse }: TransactionMeta) =>
    securityAlertResponse?.result_type === 'Malicious';
  return isNowMalicious(next) && !isNowMalicious(previous)
    ? { resimulate: true, blockTime: Math.floor(Date.now() / 1000) + LATER_SECONDS }
    : { resimulate: false };
}
