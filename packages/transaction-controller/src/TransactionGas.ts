import type { TraceSpan } from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import { isSameHex } from '@nembra/primitives';
import { isAtomicBatchSupported } from './batch/isAtomicBatchSupported';
import { updateEIP7702BatchData } from './eip7702/batchData';
import { getDelegationAddress } from './eip7702/delegation';
import { applyGasFeeEstimates, isGasFeeEstimateLevel, updateTransactionGasEstimates } from './gas/applyGasFeeEstimates';
import { type EstimateGasRequest, estimateGas, worksWithOwnLimit, wouldRevert } from './gas/estimateGas';
import { estimateGasBatch } from './gas/estimateGasBatch';
import { GasFeePoller, type GasFeePollerUpdate } from './gas/GasFeePoller';
import { DefaultGasFeeFlow, type GasFeeFlow, getGasFeeFlow } from './gas/gasFeeFlows';
import {
  getTransactionLayer1GasFee,
  type Layer1GasFeeFlow,
  MantleLayer1GasFeeFlow,
  OptimismLayer1GasFeeFlow,
  ScrollLayer1GasFeeFlow,
  updateTransactionLayer1GasFee,
} from './gas/layer1GasFee';
import { addGasBuffer, updateGas } from './gas/updateGas';
import { type GetSavedGasFees, updateGasFees } from './gas/updateGasFees';
import type { TransactionControllerOptions } from './options';
import { isNativeBalanceSufficientForGas } from './simulation/nativeBalance';
import { simulateTransactions } from './simulation/simulateTransactions';
import { validateIfTransactionUnapproved } from './swaps';
import { TransactionRecords } from './TransactionRecords';
import {
  type AtomicBatchSupport,
  type GasBatchEstimate,
  type GasEstimate,
  type GasFeeEstimates,
  type GasFeeToken,
  type NestedTransaction,
  TransactionEnvelopeType,
  type TransactionMeta,
  type TransactionParams,
  TransactionStatus,
} from './types';
import { projectLogger } from './utils/log';
import { getNetworkClient, getNetworkClientId } from './utils/network';
import { normalizeTransactionParams, validateTransactionParams } from './utils/params';
import { parseStandardTokenTransactionData } from './utils/tokenData';
import { determineTransactionType } from './utils/transactionType';

type NetworkChoice = { chainId?: Hex; networkClientId?: string };

export type GasFeeValues = Partial<
  Pick<
    TransactionMeta,
    | 'defaultGasEstimates'
    | 'estimateUsed'
    | 'estimateSuggested'
    | 'originalGasEstimate'
    | 'userEditedGasLimit'
    | 'userFeeLevel'
  > &
    Pick<TransactionParams, 'gas' | 'gasLimit' | 'gasPrice' | 'maxPriorityFeePerGas' | 'maxFeePerGas'>
>;

export type EditableParams = Partial<Omit<TransactionParams, 'type' | 'nonce' | 'gasLimit' | 'authorizationList'>> & {
  containerTypes?: string[];
  /** False keeps the transaction's type even when the new data would change it. */
  updateType?: boolean;
};

const EDITABLE_STATUSES: readonly TransactionStatus[] = [TransactionStatus.unapproved, TransactionStatus.submitted];

/** Estimates the fees of transactions, and applies the changes that a user makes before approving. */
export abstract class TransactionGas extends TransactionRecords {
  protected readonly gasFeePoller: GasFeePoller;
  protected readonly publicKeyEIP7702: Hex | undefined;
  readonly #gasFeeFlows: GasFeeFlow[] = [new DefaultGasFeeFlow()];
  readonly #layer1GasFeeFlows: Layer1GasFeeFlow[] = [
    new MantleLayer1GasFeeFlow(),
    new ScrollLayer1GasFeeFlow(),
    new OptimismLayer1GasFeeFlow(),
  ];
  readonly #getSavedGasFees: GetSavedGasFees;
  readonly #isAutomaticGasFeeUpdateEnabled: (transactionMeta: TransactionMeta) => boolean;
  readonly #isEIP7702GasFeeTokensEnabled: (transactionMeta: TransactionMeta) => Promise<boolean>;
  readonly #isGasFeeBundleEnabled: (transactionMeta: TransactionMeta) => Promise<boolean>;
  readonly #feeTokensAskedAt = new Map<string, number>();
  readonly #isGasFeeTokenFair: NonNullable<TransactionControllerOptions['isGasFeeTokenFair']>;
  readonly #isGasFeeSponsored: (transactionMeta: TransactionMeta) => Promise<boolean>;

  constructor(options: TransactionControllerOptions) {
    super(options);
    this.publicKeyEIP7702 = options.publicKeyEIP7702;
    this.#getSavedGasFees = options.getSavedGasFees ?? (() => undefined);
    this.#isAutomaticGasFeeUpdateEnabled = options.isAutomaticGasFeeUpdateEnabled ?? (() => false);
    this.#isEIP7702GasFeeTokensEnabled = options.isEIP7702GasFeeTokensEnabled ?? (async () => false);
    this.#isGasFeeBundleEnabled = options.isGasFeeBundleEnabled ?? (async () => false);
    this.#isGasFeeTokenFair = options.isGasFeeTokenFair ?? (() => true);
    this.#isGasFeeSponsored = options.isGasFeeSponsored ?? (async () => false);
    this.gasFeePoller = new GasFeePoller({
      getUnapprovedTransactions: () =>
        this.state.transactions.filter(
          ({ status, isStateOnly }) => status === TransactionStatus.unapproved && !isStateOnly,
        ),
      getGasFeeEstimates: (transactionMeta) => this.#getGasFees(transactionMeta),
      getLayer1GasFee: (transactionMeta) => this.#getLayer1GasFee(transactionMeta),
      onUpdate: (update) => this.#onGasFeePollerTransactionUpdate(update),
    });
  }

  updateTransactionGasFees(transactionId: string, values: GasFeeValues): TransactionMeta {
    const transaction = this.getTransactionOrThrow(transactionId);
    validateIfEditable(transaction, 'updateTransactionGasFees');
    const { gas, gasLimit, userFeeLevel, ...others } = values;
    let { gasPrice, maxFeePerGas, maxPriorityFeePerGas } = others;
    if (
      transaction.gasFeeEstimates &&
      isGasFeeEstimateLevel(userFeeLevel) &&
      this.#isAutomaticGasFeeUpdateEnabled(transaction)
    ) {
      const fees = { ...transaction.txParams };
      applyGasFeeEstimates(fees, transaction.gasFeeEstimates, userFeeLevel);
      ({ gasPrice, maxFeePerGas, maxPriorityFeePerGas } = fees);
    }
    const { defaultGasEstimates, estimateUsed, estimateSuggested, originalGasEstimate, userEditedGasLimit } = others;
    const recordFields = {
      defaultGasEstimates,
      estimateUsed,
      estimateSuggested,
      originalGasEstimate,
      userEditedGasLimit,
      userFeeLevel,
    };
    // `gas` and `gasLimit` both mean the limit that is signed.
    const paramFields = { gas: gas || gasLimit, gasLimit, gasPrice, maxPriorityFeePerGas, maxFeePerGas };
    return this.updateTransactionInternal({ transactionId, skipResimulateCheck: true }, (draft) => {
      Object.assign(draft, withoutEmpty(recordFields));
      Object.assign(draft.txParams, withoutEmpty(paramFields));
    });
  }

  updatePreviousGasParams(
    transactionId: string,
    { gasLimit, maxFeePerGas, maxPriorityFeePerGas }: NonNullable<TransactionMeta['previousGas']>,
  ): TransactionMeta {
    const transaction = this.getTransactionOrThrow(transactionId);
    validateIfEditable(transaction, 'updatePreviousGasParams');
    const given = withoutEmpty({ gasLimit, maxFeePerGas, maxPriorityFeePerGas });
    this.updateTransaction(
      { ...transaction, previousGas: { ...transaction.previousGas, ...given } },
      'TransactionController:updatePreviousGasParams - Previous gas values updated',
    );
    return this.getTransactionOrThrow(transactionId);
  }

  async updateEditableParams(
    transactionId: string,
    { containerTypes, updateType, ...params }: EditableParams,
  ): Promise<TransactionMeta> {
    const message = 'Cannot update editable params as no transaction metadata found';
    const transaction = this.getTransactionOrThrow(transactionId, message);
    validateIfTransactionUnapproved(transaction, 'updateEditableParams');
    const { data, from, to, value, gas, gasPrice, maxFeePerGas, maxPriorityFeePerGas } = params;
    const given = withoutEmpty({ data, from, to, value, gas, gasPrice, maxFeePerGas, maxPriorityFeePerGas });
    const txParams = normalizeTransactionParams({ ...transaction.txParams, ...given });
    validateTransactionParams(txParams, transaction.chainId);

    const network = { messenger: this.messenger, networkClientId: transaction.networkClientId };
    const type = updateType === false ? transaction.type : await determineTransactionType(txParams, network);
    const { layer1GasFee } = await this.#withLayer1GasFee({ ...transaction, txParams });

    // The user may have approved while the node answered, and an approved transaction must not change.
    const current = this.getTransactionOrThrow(transactionId, message);
    validateIfTransactionUnapproved(current, 'updateEditableParams');
    const isFirstWrapping =
      containerTypes?.length && !current.containerTypes?.length && current.txParamsOriginal === undefined;
    this.updateTransaction(
      {
        ...current,
        txParams: normalizeTransactionParams({ ...current.txParams, ...given }),
        type,
        layer1GasFee,
        ...(containerTypes && { containerTypes }),
        ...(isFirstWrapping && { txParamsOriginal: current.txParams }),
      },
      `Update Editable Params for ${transactionId}`,
    );
    void this.updateGasFeeTokens(transactionId);
    return this.getTransactionOrThrow(transactionId);
  }

  async estimateGas(
    params: TransactionParams,
    networkClientId: string,
    { ignoreDelegationSignatures }: { ignoreDelegationSignatures?: boolean } = {},
  ): Promise<GasEstimate> {
    const { estimatedGas, gasRevert, simulationFails } = await estimateGas(
      this.#toEstimateRequest({ params, networkClientId, ignoreDelegationSignatures }),
    );
    return { gas: estimatedGas, simulationFails, revert: gasRevert };
  }

  /** Asks the node only once, since the user may be waiting. */
  protected wouldRevert(params: TransactionParams, networkClientId: string): Promise<boolean> {
    return wouldRevert(this.#toEstimateRequest({ params, networkClientId }));
  }

  /**
   * Tries a transaction whose gas limit its dapp has chosen, and notes whether it would fail or needs more gas. This is
   * only a warning: the dapp may be waiting for an earlier transaction.
   */
  protected async tryGasLimitOfDapp(transactionId: string): Promise<void> {
    const { networkClientId, txParams } = this.getTransactionOrThrow(transactionId);
    const request = this.#toEstimateRequest({ params: txParams, networkClientId });
    const estimate = (await worksWithOwnLimit(request)) ? undefined : await estimateGas(request);
    if (this.getTransaction(transactionId)?.status !== TransactionStatus.unapproved) return;
    this.updateTransactionInternal({ transactionId, skipValidation: true, skipResimulateCheck: true }, (draft) => {
      if (!estimate) draft.originalGasEstimate = txParams.gas;
      else if (!estimate.simulationFails) draft.gasLimitNoBuffer = estimate.estimatedGas;
      // A node that is busy says nothing about the transaction.
      else if (estimate.gasRevert) draft.simulationFails = estimate.simulationFails;
    });
  }

  async estimateGasBuffered(
    params: TransactionParams,
    multiplier: number,
    networkClientId: string,
  ): Promise<GasEstimate> {
    const { estimatedGas, blockGasLimit, simulationFails } = await estimateGas(
      this.#toEstimateRequest({ params, networkClientId }),
    );
    return { gas: addGasBuffer(estimatedGas, blockGasLimit, multiplier), simulationFails };
  }

  estimateGasBatch({
    chainId,
    from,
    transactions,
  }: {
    chainId: Hex;
    from: Hex;
    transactions: NestedTransaction[];
  }): Promise<GasBatchEstimate> {
    return estimateGasBatch({
      from,
      getSimulationConfig: this.getSimulationConfig,
      isAtomicBatchSupported: (request) => this.isAtomicBatchSupported(request),
      isSimulationEnabled: this.isSimulationEnabled(),
      messenger: this.messenger,
      networkClientId: this.#resolveClient({ chainId }),
      transactions,
    });
  }

  async estimateGasFee({
    transactionParams,
    ...choice
  }: NetworkChoice & { transactionParams: TransactionParams }): Promise<{ estimates: GasFeeEstimates }> {
    return { estimates: await this.#getGasFees(this.#toRecord(transactionParams, choice)) };
  }

  async getLayer1GasFee({
    transactionParams,
    ...choice
  }: NetworkChoice & { transactionParams: TransactionParams }): Promise<Hex | undefined> {
    return this.#getLayer1GasFee(this.#toRecord(transactionParams, choice));
  }

  isAtomicBatchSupported({ address, chainIds }: { address: Hex; chainIds?: Hex[] }): Promise<AtomicBatchSupport[]> {
    const { messenger, publicKeyEIP7702 } = this;
    return isAtomicBatchSupported({ address, chainIds, messenger, publicKeyEIP7702 });
  }

  async getGasFeeTokens({
    chainId,
    data,
    from,
    to,
    value,
  }: {
    chainId: Hex;
    data?: Hex;
    from: Hex;
    to: Hex;
    value?: Hex;
  }): Promise<GasFeeToken[]> {
    const networkClientId = this.#resolveClient({ chainId });
    const delegationAddress = await getDelegationAddress(from, { messenger: this.messenger, networkClientId });
    const record = this.#toRecord({ data, from, to, value }, { chainId, networkClientId });
    // A payment whose fee is paid in a token first upgrades the account if that has not been done yet.
    return this.#fetchGasFeeTokens({ ...record, delegationAddress, isExternalSign: true }, !delegationAddress);
  }

  updateSelectedGasFeeToken(transactionId: string, tokenAddress: Hex | undefined): void {
    this.updateTransactionInternal({ transactionId }, (draft) => {
      const isOffered = draft.gasFeeTokens?.some((token) => isSameHex(token.tokenAddress, tokenAddress));
      if (tokenAddress && !isOffered) {
        throw new Error(`No matching gas fee token found with address - ${tokenAddress}`);
      }
      draft.selectedGasFeeToken = tokenAddress;
    });
  }

  updateRequiredTransactionIds({
    transactionId,
    requiredTransactionIds,
    append,
  }: {
    transactionId: string;
    requiredTransactionIds: string[];
    append?: boolean;
  }): void {
    this.updateTransactionInternal({ transactionId }, (draft) => {
      const known = append === false ? [] : (draft.requiredTransactionIds ?? []);
      draft.requiredTransactionIds = [...known, ...requiredTransactionIds];
    });
  }

  /**
   * Replaces the data of one call of a batch and estimates the batch again. Returns the new data of the whole batch.
   */
  async updateAtomicBatchData({
    transactionId,
    transactionIndex,
    transactionData,
  }: {
    transactionId: string;
    transactionIndex: number;
    transactionData: Hex;
  }): Promise<Hex> {
    projectLogger('Updating atomic batch data', { transactionId, transactionIndex, transactionData });
    const message = `Cannot update transaction as ID not found - ${transactionId}`;
    const transaction = this.getTransactionOrThrow(transactionId, message);
    validateIfTransactionUnapproved(transaction, 'updateAtomicBatchData');
    const { nestedTransactions, transactionData: batchData } = updateEIP7702BatchData({
      from: transaction.txParams.from,
      transactions: transaction.nestedTransactions ?? [],
      updates: [{ transactionIndex, transactionData }],
    });

    const updated = this.updateTransactionInternal({ transactionId }, (draft) => {
      draft.nestedTransactions = nestedTransactions;
      draft.txParams.data = batchData;
      delete draft.txParams.gas;
      delete draft.txParams.gasLimit;
      for (const key of RESULTS_OF_OLD_DATA) delete draft[key];
      if (draft.revert) {
        const { gas: _gas, ...revert } = draft.revert;
        draft.revert = revert.simulation || revert.receipt ? revert : undefined;
      }
    });

    const estimated = cloneRecord(updated);
    await this.updateGasEstimate(estimated);
    const current = this.getTransaction(transactionId);
    if (current?.status === TransactionStatus.unapproved && current.txParams.data === batchData) {
      this.updateTransactionInternal({ transactionId }, (draft) => {
        draft.txParams.gas = estimated.txParams.gas;
        draft.simulationFails = estimated.simulationFails;
        draft.gasLimitNoBuffer = estimated.gasLimitNoBuffer;
        if (estimated.revert?.gas) draft.revert = { ...draft.revert, gas: estimated.revert.gas };
      });
    }
    return batchData;
  }

  /** Fills in what a new transaction may cost. Changes the given record and stores nothing. */
  protected async updateGasProperties(
    transactionMeta: TransactionMeta,
    { traceContext: parentContext }: { traceContext?: TraceSpan } = {},
  ): Promise<void> {
    const { messenger } = this;
    const { networkClientId, txParams } = transactionMeta;
    const eip1559 =
      txParams.type !== TransactionEnvelopeType.legacy &&
      Boolean(await messenger.call('NetworkController:getEIP1559Compatibility', networkClientId));

    // The two updates are independent, and the user waits for both.
    await Promise.all([
      this.trace({ name: 'Update Gas', parentContext }, () => this.updateGasEstimate(transactionMeta)),
      this.trace({ name: 'Update Gas Fees', parentContext }, () =>
        updateGasFees({
          eip1559,
          gasFeeFlows: this.#gasFeeFlows,
          getGasFeeEstimates: this.getGasFeeEstimates,
          getSavedGasFees: this.#getSavedGasFees,
          messenger,
          txMeta: transactionMeta,
        }),
      ),
    ]);
    await this.trace({ name: 'Update Layer 1 Gas Fees', parentContext }, () =>
      updateTransactionLayer1GasFee({ layer1GasFeeFlows: this.#layer1GasFeeFlows, messenger, transactionMeta }),
    );
  }

  protected updateGasEstimate(transactionMeta: TransactionMeta): Promise<void> {
    const { messenger } = this;
    const { configuration } = getNetworkClient({ messenger, networkClientId: transactionMeta.networkClientId });
    return updateGas({
      getSimulationConfig: this.getSimulationConfig,
      isCustomNetwork: configuration.type === 'custom',
      isSimulationEnabled: this.isSimulationEnabled(),
      messenger,
      txMeta: transactionMeta,
    });
  }

  protected readonly getGasFeeEstimates = (request: { networkClientId: string }) =>
    this.messenger.call('GasFeeController:fetchGasFeeEstimates', request);

  /**
   * Notes who else could pay the fee: a sponsor, or the sender with a token. Selects a token only when the sender has
   * too few coins. The choice that the user approves is the one that is used.
   */
  protected async updateGasFeeTokens(transactionId: string): Promise<void> {
    this.#feeTokensAskedAt.set(transactionId, Date.now());
    try {
      const asked = this.getTransactionOrThrow(transactionId);
      if (asked.isGasFeeSponsored) return;
      if (!asked.selectedGasFeeToken && (await this.#isGasFeeSponsored(asked))) {
        if (this.getTransaction(transactionId)?.status !== TransactionStatus.unapproved) return;
        this.updateTransactionInternal({ transactionId, skipValidation: true, skipResimulateCheck: true }, (draft) => {
          draft.isGasFeeSponsored = true;
        });
        return;
      }
      const offered = await this.#fetchGasFeeTokens(asked);
      // A relay could ask any price, so unfair offers are dropped.
      const gasFeeTokens = offered.filter((token) => this.#isGasFeeTokenFair(token, asked));
      const { messenger } = this;
      const isNeeded =
        !asked.selectedGasFeeToken &&
        gasFeeTokens.length > 0 &&
        !(await isNativeBalanceSufficientForGas(asked, messenger, asked.networkClientId));
      const current = this.getTransaction(transactionId);
      if (current?.status !== TransactionStatus.unapproved) return;
      const isChosenIn = (tokens: GasFeeToken[] = []) =>
        tokens.some(({ tokenAddress }) => isSameHex(tokenAddress, current.selectedGasFeeToken));
      // The user's chosen token stays as it was shown. Its price is checked again before anything is signed.
      if (isChosenIn(current.gasFeeTokens) && !isChosenIn(gasFeeTokens)) return;
      const preselected = isNeeded ? gasFeeTokens.find((token) => canPay(token, asked))?.tokenAddress : undefined;
      this.updateTransactionInternal({ transactionId, skipValidation: true, skipResimulateCheck: true }, (draft) => {
        draft.gasFeeTokens = gasFeeTokens;
        draft.selectedGasFeeToken ??= preselected;
      });
    } catch (error) {
      projectLogger('Failed to update gas fee tokens', error);
      if (this.getTransaction(transactionId)?.status !== TransactionStatus.unapproved) return;
      // An empty list tells callers that wait for the tokens that there are none.
      this.updateTransactionInternal({ transactionId, skipValidation: true, skipResimulateCheck: true }, (draft) => {
        draft.gasFeeTokens ??= [];
      });
    }
  }

  async #fetchGasFeeTokens(
    transactionMeta: TransactionMeta,
    isUpgrade = Boolean(transactionMeta.txParams.authorizationList?.length),
  ): Promise<GasFeeToken[]> {
    const { chainId, txParams } = transactionMeta;
    const { from, to, data, value } = txParams;
    if (!to || !this.isSimulationEnabled()) return [];
    // The payment of the fee would wait for the end of an upgrade in the same bundle, so only a delegation can pay one.
    const isOffered = isUpgrade
      ? await this.#isEIP7702GasFeeTokensEnabled({ ...transactionMeta, isExternalSign: true })
      : (await this.#isEIP7702GasFeeTokensEnabled(transactionMeta)) ||
        (await this.#isGasFeeBundleEnabled(transactionMeta));
    if (!isOffered) return [];
    const { feeTokens = [] } = await simulateTransactions(chainId, {
      getSimulationConfig: this.getSimulationConfig,
      transactions: [{ from, to, data, value }],
      withFeeTokens: true,
    });
    return feeTokens;
  }

  #onGasFeePollerTransactionUpdate({ transactionId, ...estimates }: GasFeePollerUpdate): void {
    const hasOldPrices = Date.now() - (this.#feeTokensAskedAt.get(transactionId) ?? 0) > FEE_TOKENS_LIFE_MS;
    // An empty list is refreshed too: the relay may have been unreachable.
    if (hasOldPrices && this.getTransaction(transactionId)?.gasFeeTokens) void this.updateGasFeeTokens(transactionId);
    this.updateTransactionInternal({ transactionId }, (draft) => {
      updateTransactionGasEstimates(draft, estimates, this.#isAutomaticGasFeeUpdateEnabled(draft));
    });
  }

  #toEstimateRequest({
    params,
    ...request
  }: {
    params: TransactionParams;
    networkClientId: string;
    ignoreDelegationSignatures?: boolean;
  }): EstimateGasRequest {
    return {
      ...request,
      getSimulationConfig: this.getSimulationConfig,
      isSimulationEnabled: this.isSimulationEnabled(),
      messenger: this.messenger,
      txParams: params,
    };
  }

  async #getGasFees(transactionMeta: TransactionMeta): Promise<GasFeeEstimates> {
    const { messenger } = this;
    const { networkClientId } = transactionMeta;
    const flow = getGasFeeFlow(transactionMeta, this.#gasFeeFlows, messenger);
    const gasFeeControllerData = await this.getGasFeeEstimates({ networkClientId });
    return (await flow.getGasFees({ gasFeeControllerData, messenger, transactionMeta })).estimates;
  }

  #getLayer1GasFee(transactionMeta: TransactionMeta): Promise<Hex | undefined> {
    const { messenger } = this;
    return getTransactionLayer1GasFee({ layer1GasFeeFlows: this.#layer1GasFeeFlows, messenger, transactionMeta });
  }

  async #withLayer1GasFee(transactionMeta: TransactionMeta): Promise<TransactionMeta> {
    const copy = cloneRecord(transactionMeta);
    await updateTransactionLayer1GasFee({
      layer1GasFeeFlows: this.#layer1GasFeeFlows,
      messenger: this.messenger,
      transactionMeta: copy,
    });
    return copy;
  }

  #resolveClient(choice: NetworkChoice): string {
    return getNetworkClientId({ messenger: this.messenger, ...choice });
  }

  /** Builds a record, which is never stored, for estimates of plain parameters. */
  #toRecord(txParams: TransactionParams, choice: NetworkChoice): TransactionMeta {
    const networkClientId = this.#resolveClient(choice);
    const chainId =
      choice.chainId ?? getNetworkClient({ messenger: this.messenger, networkClientId }).configuration.chainId;
    return { id: '', chainId, networkClientId, status: TransactionStatus.unapproved, time: Date.now(), txParams };
  }
}

/** The life of a quoted token price: a relay refuses one that no longer fits the market. */
const FEE_TOKENS_LIFE_MS = 30_000;

/** The balance must cover the fee, and what the transaction itself sends of the token. */
function canPay({ amount, balance, tokenAddress }: GasFeeToken, { txParams }: TransactionMeta): boolean {
  const call = isSameHex(txParams.to, tokenAddress) ? parseStandardTokenTransactionData(txParams.data) : undefined;
  const sent = call?.name === 'transfer' ? BigInt(String(call.args._value)) : 0n;
  return BigInt(amount) + sent <= BigInt(balance);
}

const RESULTS_OF_OLD_DATA = [
  'gasLimitNoBuffer',
  'gasUsed',
  'securityAlertResponse',
  'simulationData',
  'simulationFails',
] as const;

function validateIfEditable({ status }: TransactionMeta, operation: string): void {
  if (EDITABLE_STATUSES.includes(status)) return;
  throw new Error(
    `TransactionController: ${operation} needs an unapproved or submitted transaction, not a ${status} one`,
  );
}

/** Drops empty values, so that they do not overwrite stored ones. */
function withoutEmpty<Fields extends object>(fields: Fields): Partial<Fields> {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value)) as Partial<Fields>;
}

/** A deep copy that may be changed. Records hold only JSON. */
function cloneRecord(transactionMeta: TransactionMeta): TransactionMeta {
  return JSON.parse(JSON.stringify(transactionMeta));
}
