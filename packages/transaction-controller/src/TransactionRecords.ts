import { BaseController, type TraceFunction, traceFallback } from '@nembra/controller-host';
import { CHAIN_IDS, type Hex, isSameHex } from '@nembra/primitives';
import { produce } from 'immer';
import { isFinalStatus } from './constants';
import { getEffectiveRecipient } from './gas/updateGas';
import type { TransactionControllerMessenger } from './messenger';
import type { TransactionControllerOptions, TransactionHooks } from './options';
import { getBalanceChanges } from './simulation/getBalanceChanges';
import type { GetSimulationConfig } from './simulation/simulateTransactions';
import {
  type SecurityAlertResponse,
  type TransactionControllerState,
  TransactionEnvelopeType,
  type TransactionMeta,
  type TransactionParams,
  type TransactionSearch,
  TransactionStatus,
  TransactionType,
} from './types';
import { EventHub } from './utils/EventHub';
import { normalizeTransactionError } from './utils/errors';
import { getSubmitHistoryLimit, getTransactionHistoryLimit } from './utils/flags';
import { addToSubmitHistory, searchTransactions, trimTransactionsForState } from './utils/history';
import { projectLogger } from './utils/log';
import { isMethodData, lookUpMethod, type MethodData } from './utils/methodRegistry';
import { getNetworkClientId } from './utils/network';
import { normalizeTransactionParams, validateTransactionParams } from './utils/params';

const shown = { persist: true, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true };
const metadata = {
  transactions: shown,
  transactionBatches: shown,
  methodData: shown,
  lastFetchedBlockNumbers: { ...shown, usedInUi: false },
  // The entries name the node URLs that were used, and a private URL may hold an API key.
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

type FinishedEvents = Record<`${string}:finished`, [transactionMeta: TransactionMeta]>;

export type CustodialUpdate = {
  transactionId: string;
  errorMessage?: string;
  hash?: Hex;
  status?: TransactionStatus;
} & Partial<
  Pick<TransactionParams, 'gasLimit' | 'gasPrice' | 'maxFeePerGas' | 'maxPriorityFeePerGas' | 'nonce' | 'type'>
>;

export type AccountAddressRelationshipRequest = { chainId: Hex; from: Hex; to: Hex };

const CUSTODIAL_STATUSES: readonly TransactionStatus[] = [
  TransactionStatus.submitted,
  TransactionStatus.signed,
  TransactionStatus.failed,
];

export type UpdateTransactionRequest = {
  transactionId: string;
  skipValidation?: boolean;
  skipResimulateCheck?: boolean;
};

export type WipeRequest = { address?: string; chainId?: string; keepsSubmitted?: boolean; keptIds?: readonly string[] };

/** Holds the list of transactions and what every operation on it shares: finding, changing, trimming and simulating. */
export abstract class TransactionRecords extends BaseController<
  'TransactionController',
  TransactionControllerState,
  TransactionControllerMessenger
> {
  readonly #finished = new EventHub<FinishedEvents>();
  readonly #isFirstTimeInteractionEnabled: () => boolean;
  protected readonly hooks: TransactionHooks;
  protected readonly getSimulationConfig: GetSimulationConfig;
  protected readonly isSimulationEnabled: () => boolean;
  protected readonly trace: TraceFunction;

  constructor({
    messenger,
    state,
    getSimulationConfig = () => undefined,
    hooks = {},
    isFirstTimeInteractionEnabled = () => true,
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
    this.#isFirstTimeInteractionEnabled = isFirstTimeInteractionEnabled;
    this.isSimulationEnabled = isSimulationEnabled;
    this.trace = trace;
  }

  getTransactions(search: TransactionSearch = {}): TransactionMeta[] {
    return searchTransactions(this.state.transactions, search);
  }

  /** Replaces the record with the same id. The note is written to the debug log. */
  updateTransaction(transactionMeta: TransactionMeta, note: string): void {
    projectLogger(note, transactionMeta.id);
    this.#replaceTransaction({ transactionId: transactionMeta.id, skipValidation: true }, () => transactionMeta);
  }

  /** Updates a transaction that a custodian signs and sends. */
  updateCustodialTransaction({
    transactionId,
    errorMessage,
    hash,
    status,
    ...params
  }: CustodialUpdate): TransactionMeta {
    const transaction = this.getTransactionOrThrow(
      transactionId,
      'Cannot update custodial transaction as no transaction metadata found',
    );
    if (status && !CUSTODIAL_STATUSES.includes(status)) {
      throw new Error(`Cannot update custodial transaction with status: ${status}`);
    }
    const { gasLimit, gasPrice, maxFeePerGas, maxPriorityFeePerGas, nonce, type } = params;
    const given = Object.entries({ gasLimit, gasPrice, maxFeePerGas, maxPriorityFeePerGas, nonce, type });
    const txParams = { ...transaction.txParams, ...Object.fromEntries(given.filter(([, value]) => value)) };
    if (type === TransactionEnvelopeType.legacy) {
      delete txParams.maxFeePerGas;
      delete txParams.maxPriorityFeePerGas;
    }
    const updated: TransactionMeta = {
      ...transaction,
      txParams,
      ...(hash && { hash }),
      ...(status && { status }),
    };
    if (updated.status === TransactionStatus.submitted) updated.submittedTime = Date.now();
    if (updated.status === TransactionStatus.failed) {
      updated.error = normalizeTransactionError(new Error(errorMessage ?? 'The custodian reports a failure'));
    }
    this.updateTransaction(updated, 'TransactionController:updateCustodialTransaction - Custodial transaction updated');
    if (status === TransactionStatus.submitted || status === TransactionStatus.failed) this.publishFinished(updated);
    return updated;
  }

  /**
   * Removes transactions from the list: of an account, of a chain or all. Nothing is undone on the chain. With
   * `keepsSubmitted`, those stay whose nonce waits for a block: later payments wait behind them, and only a listed
   * transaction can be sped up or cancelled. Those that a payment service carries stay too, with their steps, since only
   * these records tell how to follow them, and `keptIds`.
   */
  wipeTransactions({ address, chainId, keepsSubmitted = false, keptIds = [] }: WipeRequest = {}): void {
    const carriedIds = this.state.transactions
      .filter(({ relay, status }) => relay?.by === 'pay' && relay.isHandedOver && !isFinalStatus(status))
      .map(({ id }) => id);
    const isWiped = ({
      id,
      chainId: ownChainId,
      paysFor,
      relay,
      status,
      txParams: { from, nonce, to },
      type,
    }: TransactionMeta) =>
      (!chainId || isSameHex(ownChainId, chainId)) &&
      (!address || isSameHex(from, address) || (type === TransactionType.incoming && isSameHex(to, address))) &&
      !keptIds.includes(id) &&
      !(keepsSubmitted && carriedIds.includes(paysFor ?? id)) &&
      // A slow node may already have a signed transaction, and not have answered.
      !(
        keepsSubmitted &&
        nonce !== undefined &&
        (status === TransactionStatus.submitted || (status === TransactionStatus.signed && !relay))
      );
    const wipedIds = this.state.transactions.filter(isWiped).map(({ id }) => id);
    const kept = this.state.transactions.filter(({ id }) => !wipedIds.includes(id));
    // A step of a payment is not listed itself, so without its payment it would be hidden.
    const listed = kept.map((record) =>
      keepsSubmitted && record.paysFor && wipedIds.includes(record.paysFor)
        ? { ...record, paysFor: undefined }
        : record,
    );
    this.#setTransactions(this.trim(listed));
  }

  /** Resets the state when another wallet replaces this one. */
  clearState(): void {
    this.update(getDefaultTransactionControllerState);
  }

  setTransactionActive(transactionId: string, isActive: boolean): void {
    this.getTransactionOrThrow(transactionId, `Transaction with id ${transactionId} not found`);
    this.updateTransactionInternal({ transactionId, skipValidation: true, skipResimulateCheck: true }, (draft) => {
      draft.isActive = isActive;
    });
  }

  updateSecurityAlertResponse(transactionId: string, securityAlertResponse: SecurityAlertResponse): void {
    if (!securityAlertResponse) {
      throw new Error('updateSecurityAlertResponse: securityAlertResponse should not be null');
    }
    const transaction = this.getTransactionOrThrow(
      transactionId,
      'Cannot update security alert response as no transaction metadata found',
    );
    this.updateTransaction(
      { ...transaction, securityAlertResponse },
      'TransactionController:updatesecurityAlertResponse - securityAlertResponse updated',
    );
  }

  /** The name of the method behind the first four bytes of call data; undefined when no registry knows it. */
  async handleMethodData(fourBytePrefix: Hex, networkClientId: string): Promise<MethodData | undefined> {
    const known = this.state.methodData[fourBytePrefix];
    if (isMethodData(known)) return known;
    // On another chain an attacker could have put a contract with harmless names at the registry's address.
    const ethereum = getNetworkClientId({ messenger: this.messenger, chainId: CHAIN_IDS.MAINNET, networkClientId });
    const found = await lookUpMethod(fourBytePrefix, { messenger: this.messenger, networkClientId: ethereum });
    if (found) {
      this.update((state) => {
        state.methodData[fourBytePrefix] = found;
      });
    }
    return found;
  }

  /**
   * How often the sender has paid the address before, as far as this wallet knows. Without `count` when the check is
   * off.
   */
  getAccountAddressRelationship({ chainId, from, to }: AccountAddressRelationshipRequest): { count?: number } {
    if (!this.#isFirstTimeInteractionEnabled()) return {};
    const isInteraction = ({ chainId: ownChainId, status, txParams, type }: TransactionMeta) =>
      ownChainId === chainId &&
      status === TransactionStatus.confirmed &&
      type !== TransactionType.incoming &&
      isSameHex(txParams.from, from);
    const recipients = this.state.transactions.filter(isInteraction).map(getEffectiveRecipient);
    return { count: recipients.filter((recipient) => isSameHex(recipient, to)).length };
  }

  /** Publishes the event of a stored swap again. */
  emulateNewTransaction(transactionId: string): void {
    const transactionMeta = this.getTransaction(transactionId);
    if (transactionMeta?.type === TransactionType.swap) {
      this.messenger.publish('TransactionController:transactionNewSwap', { transactionMeta });
    } else if (transactionMeta?.type === TransactionType.swapApproval) {
      this.messenger.publish('TransactionController:transactionNewSwapApproval', { transactionMeta });
    }
  }

  /** Publishes a user operation's update as a transaction of the selected account. */
  emulateTransactionUpdate(transaction: TransactionMeta): void {
    const { address } = this.messenger.call('AccountsController:getSelectedAccount');
    const transactionMeta = { ...transaction, txParams: { ...transaction.txParams, from: address as Hex } };
    if (!this.getTransaction(transactionMeta.id)) {
      this.#setTransactions([...this.state.transactions, transactionMeta]);
    }
    this.updateTransaction(transactionMeta, 'Generated from user operation');
    this.publishStatus(transactionMeta);
  }

  override destroy(): void {
    this.#finished.removeAllListeners();
    super.destroy();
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

  /** Changes one record. Nothing is stored when the change throws or the new parameters are invalid. */
  protected updateTransactionInternal(
    request: UpdateTransactionRequest,
    change: (transactionMeta: TransactionMeta) => void,
  ): TransactionMeta {
    return this.#replaceTransaction(request, (previous) =>
      produce(previous, (draft) => {
        change(draft);
      }),
    );
  }

  #replaceTransaction(
    { transactionId, skipValidation, skipResimulateCheck }: UpdateTransactionRequest,
    change: (previous: TransactionMeta) => TransactionMeta,
  ): TransactionMeta {
    const index = this.state.transactions.findIndex(({ id }) => id === transactionId);
    const previous = this.state.transactions[index];
    if (!previous) throw new Error(`Cannot update transaction as ID not found - ${transactionId}`);
    const changed = change(previous);
    const valid = skipValidation ? changed : withValidParams(changed);
    const next = skipResimulateCheck ? valid : withoutOutdatedSimulation(previous, valid);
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
    this.#setTransactions(this.trim([...this.state.transactions, transactionMeta]));
  }

  protected deleteTransactionRecord(transactionId: string): void {
    this.#setTransactions(this.trim(this.state.transactions.filter(({ id }) => id !== transactionId)));
  }

  #setTransactions(transactions: TransactionMeta[]): void {
    this.update((state) => {
      state.transactions = transactions;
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

  /** Simulates the transaction and stores the result, unless its parameters have changed meanwhile. */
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
    });
  }

  protected publishStatus(transactionMeta: TransactionMeta): void {
    this.messenger.publish('TransactionController:transactionStatusUpdated', { transactionMeta });
  }

  protected publishFinished(transactionMeta: TransactionMeta): void {
    this.messenger.publish('TransactionController:transactionFinished', transactionMeta);
    this.#finished.emit(`${transactionMeta.id}:finished`, transactionMeta);
  }

  protected waitForEnd(transactionId: string): Promise<string> {
    return new Promise((resolve) => {
      const stopListening = this.#finished.on(`${transactionId}:finished`, ({ hash }) => {
        stopListening();
        resolve(hash ?? '');
      });
    });
  }
}

function withValidParams(transactionMeta: TransactionMeta): TransactionMeta {
  const txParams = normalizeTransactionParams(transactionMeta.txParams);
  validateTransactionParams(txParams, transactionMeta.chainId);
  return { ...transactionMeta, txParams };
}

/**
 * Drops the simulation of old parameters, which would otherwise be shown for the new ones until the next simulation.
 */
function withoutOutdatedSimulation(previous: TransactionMeta, next: TransactionMeta): TransactionMeta {
  if (next.status !== TransactionStatus.unapproved || !hasOtherEffect(previous, next)) return next;
  const { simulationData: _outdated, ...current } = next;
  return current;
}

function hasOtherEffect({ txParams: left }: TransactionMeta, { txParams: right }: TransactionMeta): boolean {
  return (
    !(isSameHex(left.from, right.from) && (left.to ?? '') === (right.to ?? '')) ||
    (left.data ?? '0x') !== (right.data ?? '0x') ||
    BigInt(left.value ?? '0x0') !== BigInt(right.value ?? '0x0')
  );
}

// Simulates at a later time as well: a contract may behave well until just after the user has looked.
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
