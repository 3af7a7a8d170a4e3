import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  EventsOf,
  TraceSpan,
} from '@nembra/controller-host';
import type { Hex, Json } from '@nembra/primitives';

// The values of the tables below are stored with every transaction: never change one.
export const TransactionStatus = {
  unapproved: 'unapproved',
  approved: 'approved',
  signed: 'signed',
  submitted: 'submitted',
  confirmed: 'confirmed',
  failed: 'failed',
  dropped: 'dropped',
  rejected: 'rejected',
  cancelled: 'cancelled',
} as const;
export type TransactionStatus = (typeof TransactionStatus)[keyof typeof TransactionStatus];

export const TransactionType = {
  simpleSend: 'simpleSend',
  contractInteraction: 'contractInteraction',
  deployContract: 'deployContract',
  incoming: 'incoming',
  /** Replaces a transaction to undo it. */
  cancel: 'cancel',
  /** Replaces a transaction to speed it up. */
  retry: 'retry',
  tokenMethodApprove: 'tokenMethodApprove',
  tokenMethodIncreaseAllowance: 'tokenMethodIncreaseAllowance',
  tokenMethodSafeTransferFrom: 'tokenMethodSafeTransferFrom',
  tokenMethodSetApprovalForAll: 'tokenMethodSetApprovalForAll',
  tokenMethodTransfer: 'tokenMethodTransfer',
  tokenMethodTransferFrom: 'tokenMethodTransferFrom',
  batch: 'batch',
  gasPayment: 'gasPayment',
  revokeDelegation: 'revokeDelegation',
  swap: 'swap',
  swapApproval: 'swapApproval',
  swapAndSend: 'swapAndSend',
  bridge: 'bridge',
  bridgeApproval: 'bridgeApproval',
  stakingDeposit: 'stakingDeposit',
  stakingUnstake: 'stakingUnstake',
  stakingClaim: 'stakingClaim',
  lendingDeposit: 'lendingDeposit',
  lendingWithdraw: 'lendingWithdraw',
  perpsDeposit: 'perpsDeposit',
  perpsDepositAndOrder: 'perpsDepositAndOrder',
  perpsWithdraw: 'perpsWithdraw',
  perpsAcrossDeposit: 'perpsAcrossDeposit',
  perpsRelayDeposit: 'perpsRelayDeposit',
  predictDeposit: 'predictDeposit',
  predictDepositAndOrder: 'predictDepositAndOrder',
  predictWithdraw: 'predictWithdraw',
  predictClaim: 'predictClaim',
  predictAcrossDeposit: 'predictAcrossDeposit',
  predictAcrossWithdraw: 'predictAcrossWithdraw',
  predictRelayDeposit: 'predictRelayDeposit',
  moneyAccountDeposit: 'moneyAccountDeposit',
  moneyAccountWithdraw: 'moneyAccountWithdraw',
  kusdConversion: 'kusdConversion',
  kusdClaim: 'kusdClaim',
  kusdRelayDeposit: 'kusdRelayDeposit',
  /** Brings in a token that the calls of a site need. */
  auxiliaryFunds: 'auxiliaryFunds',
} as const;
export type TransactionType = (typeof TransactionType)[keyof typeof TransactionType];

export const TransactionEnvelopeType = { legacy: '0x0', accessList: '0x1', feeMarket: '0x2', setCode: '0x4' } as const;
export type TransactionEnvelopeType = (typeof TransactionEnvelopeType)[keyof typeof TransactionEnvelopeType];

export const UserFeeLevel = { CUSTOM: 'custom', MEDIUM: 'medium', DAPP_SUGGESTED: 'dappSuggested' } as const;
export type UserFeeLevel = (typeof UserFeeLevel)[keyof typeof UserFeeLevel];

export const GasFeeEstimateLevel = { Low: 'low', Medium: 'medium', High: 'high' } as const;
export type GasFeeEstimateLevel = (typeof GasFeeEstimateLevel)[keyof typeof GasFeeEstimateLevel];

export const GasFeeEstimateType = { FeeMarket: 'fee-market', Legacy: 'legacy', GasPrice: 'eth_gasPrice' } as const;

export const WalletDevice = { QX_MOBILE: 'nembra_mobile' } as const;
export type WalletDevice = (typeof WalletDevice)[keyof typeof WalletDevice];

export const SimulationTokenStandard = { erc20: 'erc20', erc721: 'erc721', erc1155: 'erc1155' } as const;
export type SimulationTokenStandard = (typeof SimulationTokenStandard)[keyof typeof SimulationTokenStandard];

export type Authorization = { address: Hex; chainId?: Hex; nonce?: Hex; r?: Hex; s?: Hex; yParity?: Hex };

/** Amounts and fees are hex strings in wei. */
export type TransactionParams = {
  from: Hex;
  /** Absent when a contract is deployed. */
  to?: Hex;
  value?: Hex;
  data?: Hex;
  gas?: Hex;
  gasLimit?: Hex;
  gasPrice?: Hex;
  maxFeePerGas?: Hex;
  maxPriorityFeePerGas?: Hex;
  nonce?: Hex;
  type?: TransactionEnvelopeType;
  authorizationList?: Authorization[];
  chainId?: Hex;
};

export type TransactionError = { name?: string; message: string; code?: string | number; rpc?: Json };

export type TransactionReceipt = {
  transactionHash?: Hex;
  status?: Hex;
  logs?: { address: Hex; topics: Hex[]; data: Hex; logIndex?: Hex }[];
  gasUsed?: Hex;
  effectiveGasPrice?: Hex;
  blockNumber?: Hex;
  blockHash?: Hex;
  transactionIndex?: Hex;
  l1Fee?: Hex;
};

type FeeMarketFees = { maxFeePerGas: Hex; maxPriorityFeePerGas: Hex };

export type GasFeeEstimates =
  | ({ type: typeof GasFeeEstimateType.FeeMarket } & Record<GasFeeEstimateLevel, FeeMarketFees>)
  | ({ type: typeof GasFeeEstimateType.Legacy } & Record<GasFeeEstimateLevel, Hex>)
  | { type: typeof GasFeeEstimateType.GasPrice; gasPrice: Hex };

export type GasFeeToken = {
  tokenAddress: Hex;
  symbol: string;
  decimals: number;
  /** The fee, in the token's smallest unit. */
  amount: Hex;
  balance: Hex;
  /** The token's price in the native currency, times 10^18. */
  rateWei: Hex;
  recipient: Hex;
  gas: Hex;
  gasTransfer?: Hex;
  maxFeePerGas: Hex;
  maxPriorityFeePerGas: Hex;
};

export type BalanceChange = { previousBalance: Hex; newBalance: Hex; difference: Hex; isDecrease: boolean };
export type TokenBalanceChange = BalanceChange & { address: Hex; standard: SimulationTokenStandard; id?: Hex };
export type TakenToken = {
  address: Hex;
  standard: SimulationTokenStandard;
  id?: Hex;
  amount: Hex;
  owner: Hex;
  recipient: Hex;
};
export type SimulationData = {
  /** The balance changes are those of the sender. */
  nativeBalanceChange?: BalanceChange;
  tokenBalanceChanges: TokenBalanceChange[];
  /** What leaves the user's other accounts. */
  takenTokens?: TakenToken[];
  callTraceErrors?: string[];
  error?: { code?: string | number; message?: string };
};

export type SecurityAlertResponse = {
  result_type: string;
  reason: string;
  features?: Json[];
  providerRequestsCount?: Record<string, number>;
  [detail: string]: Json | undefined;
};

/** The fees that a request named, unchanged. */
export type DappSuggestedGasFees = { gas?: Hex; gasPrice?: Hex; maxFeePerGas?: Hex; maxPriorityFeePerGas?: Hex };

export type NestedTransaction = {
  to?: Hex;
  data?: Hex;
  value?: Hex;
  gas?: Hex;
  maxFeePerGas?: Hex;
  maxPriorityFeePerGas?: Hex;
  type?: TransactionType;
};

/** A payment that is funded by another token, from another chain or with money. Amounts are in US dollars. */
export type NembraPay = {
  strategy?: string;
  /** The account that pays, or converts what a withdrawal delivers. It can differ from the sender. */
  payer?: Hex;
  /** The token that funds the payment; with `isPostQuote`, the token that arrives. */
  chainId?: Hex;
  tokenAddress?: Hex;
  tokenSymbol?: string;
  isPostQuote?: boolean;
  /** The special account that funds the payment or receives the funds. Absent for the user's own accounts. */
  paymentOverride?: string;
  bridgeFeeFiat?: string;
  /** The highest possible fee, and once the payment has ended, what its steps have paid. */
  networkFeeFiat?: string;
  targetFiat?: string;
  /** Everything that is paid, with the fees above. */
  totalFiat?: string;
  /**
   * A status that only the payment service reports. `unseen`: the payment has arrived. `returning`: the service sends
   * the money back, but the chain does not show it yet.
   */
  claim?: 'unseen' | 'returning';
  /** When the service first reported each result of the payment in `progress`. */
  claimedAt?: { arrived?: number; refunded?: number; failed?: number };
  /** The transfer that proved the outcome on the chain: no other payment may be settled by it. */
  settled?: { end: 'arrival' | 'refund'; time: number; hash?: string };
  /** The hash of the transaction that left the account. */
  sourceHash?: Hex;
  /** The purchase that funds the payment, and the user's account for which it was made. */
  fiat?: { provider?: string; orderId?: string; account?: Hex };
  /** What the strategy needs to follow the payment after a restart. It must not hold a signature. */
  progress?: Json;
};

/** A payment that a relay has, with what the wallet needs to find its outcome on the chain. */
export type RelaySubmission = {
  /**
   * `pay`: other transactions and services carry it out, and `nembraPay` names them. `predict`: the wallet that
   * trades for the account on a prediction market.
   */
  by: 'delegation' | 'smartTransaction' | 'pay' | 'predict';
  /** When the transaction was signed for the relay. */
  time: number;
  /** The relay's id for the payment. Absent until the relay has answered. */
  uuid?: string;
  /** The relay has the payment, or may have it. */
  isHandedOver?: boolean;
  /**
   * The relay has refused a payment that nobody else can send. If the phone's system has sent it twice, the relay may
   * have the first copy all the same.
   */
  isRefused?: boolean;
  /** The hashes of all forms in which a smart transaction may be published; they share one nonce. */
  hashes?: Hex[];
  /** Signed payments to oneself, which use up the submitted nonces if the relay leaves them unused. */
  cancellations?: Hex[];
  /**
   * The delegation's hash on the chain, and the span in which it can be used: from a block to a block time in
   * seconds.
   */
  delegation?: { hash: Hex; fromBlock: Hex; expiresAt: number; isUpgrade: boolean };
  /**
   * Identifies the calls of a trading wallet on the chain by a part of the data that carries them. Times are in
   * seconds. The wallet runs one batch of calls for each `nonce`.
   */
  batch?: { wallet: Hex; mark: Hex; fromBlock: Hex; expiresAt: number; nonce?: string };
};

export type TransactionMeta = {
  id: string;
  chainId: Hex;
  networkClientId: string;
  status: TransactionStatus;
  /** When the record was created; the list is sorted by it. */
  time: number;
  txParams: TransactionParams;
  type?: TransactionType;

  actionId?: string;
  batchId?: Hex;
  /** The place of this call in a batch whose calls run as separate transactions. */
  batchStep?: BatchStep;
  deviceConfirmedOn?: WalletDevice;
  isActive?: boolean;
  /** Made by the wallet itself rather than asked for by a dapp. */
  isInternal?: boolean;
  isStateOnly?: boolean;
  origin?: string;

  batchTransactions?: Json[];
  batchTransactionsOptions?: Json;
  containerTypes?: string[];
  delegationAddress?: Hex;
  /** Signed and sent outside of the usual flow. */
  isExternalSign?: boolean;
  /** Carried out by other means, perhaps on another chain: no receipt is awaited. */
  isIntentComplete?: boolean;
  /** A relay sends it, and only the relay can replace it. */
  isSmartTransaction?: boolean;
  nembraPay?: NembraPay;
  nestedTransactions?: NestedTransaction[];
  /** The transaction whose payment this one is a step of. */
  paysFor?: string;
  /** Assets that a dapp needs the sender to hold, from any source. */
  requiredAssets?: Json[];
  requiredTransactionIds?: string[];
  txParamsOriginal?: TransactionParams;

  baseFeePerGas?: Hex;
  error?: TransactionError;
  hash?: Hex;
  isTransfer?: boolean;
  /** Approved in an earlier run of the app, but not signed yet: it is sent when its owner signs it. */
  isAwaitingSigner?: boolean;
  /** The payment has a last check before the signature, which is lost when the app ends. The payment then fails. */
  canLapse?: boolean;
  /** Published without an answer: perhaps no node has it. */
  isUnacknowledged?: boolean;
  /** An unused nonce below the transaction's own: it cannot be mined until that nonce is used. */
  missingNonce?: Hex;
  postTxBalance?: Hex;
  preTxBalance?: Hex;
  rawTx?: Hex;
  relay?: RelaySubmission;
  replacedBy?: Hex;
  replacedById?: string;
  submittedTime?: number;
  txReceipt?: TransactionReceipt;

  assetsFiatValues?: { sending?: string; receiving?: string };
  dappSuggestedGasFees?: DappSuggestedGasFees;
  defaultGasEstimates?: {
    gas?: Hex;
    maxFeePerGas?: Hex;
    maxPriorityFeePerGas?: Hex;
    gasPrice?: Hex;
    estimateType?: string;
  };
  disableGasBuffer?: boolean;
  estimateSuggested?: string;
  estimateUsed?: string;
  excludeNativeTokenForFee?: boolean;
  gasFeeEstimates?: GasFeeEstimates;
  gasFeeEstimatesLoaded?: boolean;
  gasFeeTokens?: GasFeeToken[];
  gasLimitNoBuffer?: Hex;
  gasUsed?: Hex;
  isGasFeeSponsored?: boolean;
  isGasFeeTokenIgnoredIfBalance?: boolean;
  layer1GasFee?: Hex;
  originalGasEstimate?: Hex;
  previousGas?: { gasLimit?: Hex; maxFeePerGas?: Hex; maxPriorityFeePerGas?: Hex };
  revert?: { gas?: Json; simulation?: Json; receipt?: Json };
  securityAlertResponse?: Partial<SecurityAlertResponse>;
  selectedGasFeeToken?: Hex;
  simulationData?: SimulationData;
  simulationFails?: { reason?: string; errorKey?: string; debug?: Json };
  userEditedGasLimit?: boolean;
  userFeeLevel?: string;

  approvalTxId?: string;
  destinationTokenAddress?: string;
  destinationTokenAmount?: string;
  destinationTokenDecimals?: number;
  destinationTokenSymbol?: string;
  estimatedBaseFee?: string;
  sourceTokenAddress?: string;
  sourceTokenAmount?: string;
  sourceTokenDecimals?: number;
  sourceTokenSymbol?: string;
  swapAndSendRecipient?: string;
  swapMetaData?: Record<string, Json>;
  swapTokenValue?: string;

  /** Transfer details for the feature that made the payment. */
  transferInformation?: Record<string, Json>;
};

/** The gas limit and the fees with which one call of a batch is shown and signed. */
export type CallCost = Pick<TransactionParams, 'gasPrice' | 'maxFeePerGas' | 'maxPriorityFeePerGas'> & {
  gas: Hex;
  layer1GasFee?: Hex;
};

/** `step` counts from 1. */
export type BatchStep = { step: number; count: number };

export type BatchStopReason = 'would-fail' | 'needs-more-gas' | 'price-rose';

/** A batch whose calls run as separate transactions, until it is completed. */
export type TransactionBatchMeta = {
  id: Hex;
  /** One entry for each call, in order. */
  callCosts: CallCost[];
  chainId: Hex;
  from: Hex;
  /** The sum of the calls' gas limits. */
  gas?: Hex;
  gasFeeEstimates?: GasFeeEstimates;
  /** Some calls were sent, and the others will not be. The batch stays until the user has been told. */
  hasStopped?: boolean;
  isInternal?: boolean;
  networkClientId: string;
  origin?: string;
  /** The simulated effect of all calls together. */
  simulationData?: SimulationData;
  stopReason?: BatchStopReason;
  transactions: BatchCall[];
};

export type SubmitHistoryEntry = {
  chainId?: Hex;
  hash: Hex;
  migration?: boolean;
  networkType?: string;
  networkUrl?: string;
  origin?: string;
  rawTransaction: Hex;
  time: number;
  transaction: TransactionParams;
};

export type TransactionControllerState = {
  transactions: TransactionMeta[];
  transactionBatches: TransactionBatchMeta[];
  methodData: Record<string, Json>;
  lastFetchedBlockNumbers: Record<string, number | string>;
  /** The newest first. */
  submitHistory: SubmitHistoryEntry[];
  swapsTransactions: Record<string, Json>;
};

/**
 * Publishes a signed transaction by other means. If it returns no hash, the controller sends the transaction to the
 * node itself.
 */
export type PublishHook = (transactionMeta: TransactionMeta, rawTx: Hex) => Promise<PublishHookResult>;
export type PublishHookResult = { transactionHash?: string | null } | undefined;

export type AddTransactionOptions = {
  networkClientId: string;
  actionId?: string;
  assetsFiatValues?: TransactionMeta['assetsFiatValues'];
  batchId?: Hex;
  batchStep?: BatchStep;
  deviceConfirmedOn?: WalletDevice;
  disableGasBuffer?: boolean;
  excludeNativeTokenForFee?: boolean;
  gasFeeToken?: Hex;
  /** The highest fee in the token's smallest unit, when the user is not asked. */
  gasFeeTokenLimit?: Hex;
  isGasFeeSponsored?: boolean;
  isInternal?: boolean;
  /** Only store the record: no approval, no signature, no publishing. */
  isStateOnly?: boolean;
  /**
   * Throws a `NoLongerDueError` once the payment is not due any more, for example when an order has been paid or has
   * expired. Called repeatedly while the approval is open, which is then withdrawn, and once between the approval and
   * the signature, where every error ends the payment.
   */
  lookAgain?: (transactionId: string) => Promise<void>;
  method?: string;
  /** The calls of an atomic batch. */
  nestedTransactions?: NestedTransaction[];
  origin?: string;
  /** The transaction whose payment this one is a step of. */
  paysFor?: string;
  /** Replaces the publish hook of the controller's options. */
  publishHook?: PublishHook;
  /** False to send it without asking the user. */
  requireApproval?: boolean;
  requiredAssets?: Json[];
  securityAlertResponse?: Partial<SecurityAlertResponse>;
  /** The details of the swap that the transaction belongs to. */
  swaps?: { hasApproveTx?: boolean; meta?: Partial<TransactionMeta> };
  traceContext?: TraceSpan;
  type?: TransactionType;
};

export type AddTransactionResult = {
  transactionMeta: TransactionMeta;
  /** Resolves to the hash once the transaction is published. */
  result: Promise<string>;
};

export type BatchCall = {
  params: Omit<NestedTransaction, 'type'>;
  type?: TransactionType;
  assetsFiatValues?: TransactionMeta['assetsFiatValues'];
  existingTransaction?: { id: string; onPublish?: (result: { transactionHash?: string; newSignature?: Hex }) => void };
};

export type TransactionBatchRequest = {
  from: Hex;
  networkClientId: string;
  transactions: BatchCall[];
  authorizationList?: Authorization[];
  batchId?: Hex;
  disable7702?: boolean;
  disableHook?: boolean;
  disableSequential?: boolean;
  excludeNativeTokenForFee?: boolean;
  gasFeeToken?: Hex;
  gasFeeTokenLimit?: Hex;
  gasLimit7702?: Hex;
  isGasFeeIncluded?: boolean;
  isGasFeeSponsored?: boolean;
  isInternal?: boolean;
  origin?: string;
  overwriteUpgrade?: boolean;
  /** Rechecks the call at `index` after the earlier ones are confirmed; a throw ends the batch. */
  checkInTurn?: (index: number) => Promise<void>;
  /** The transaction whose payment these calls make. */
  paysFor?: string;
  requestId?: string;
  requireApproval?: boolean;
  requiredAssets?: Json[];
  securityAlertId?: string;
  skipInitialGasEstimate?: boolean;
  validateSecurity?: (request: unknown, chainId: Hex) => Promise<void>;
};

export type AtomicBatchSupport = {
  chainId: Hex;
  delegationAddress?: Hex;
  isSupported: boolean;
  upgradeContractAddress?: Hex;
};

export type NonceLock = {
  nextNonce: number;
  /**
   * Nonces below `firstFreeNonce` are mined, or pending at the node. `isBehindOthers`: some of these wait for a block,
   * and belong to transactions that another device with the account has sent.
   */
  nonceDetails: { networkNonce: number; firstFreeNonce: number; pendingNonces: number[]; isBehindOthers: boolean };
  releaseLock(): void;
};

export type GasEstimate = {
  gas: Hex;
  simulationFails?: TransactionMeta['simulationFails'];
  /** Set when the chain would revert the transaction, but not when the estimate failed for another reason. */
  revert?: Json;
};
export type GasBatchEstimate = { gasLimits: number[]; totalGasLimit: number };

type SearchValue = unknown | ((value: unknown) => unknown);
export type TransactionSearch = {
  searchCriteria?: { [Field in keyof TransactionMeta | keyof TransactionParams]?: SearchValue };
  initialList?: TransactionMeta[];
  /** The number of newest nonces to keep. */
  limit?: number;
};

export type TransactionControllerMethods = {
  addTransaction(params: TransactionParams, options: AddTransactionOptions): Promise<AddTransactionResult>;
  addTransactionBatch(request: TransactionBatchRequest): Promise<{ batchId: Hex }>;
  approveTransactionsWithSameNonce(
    transactions?: (TransactionParams & { chainId: Hex })[],
    options?: { hasNonce?: boolean },
  ): Promise<string | string[]>;
  estimateGas(
    params: TransactionParams,
    networkClientId: string,
    options?: { ignoreDelegationSignatures?: boolean },
  ): Promise<GasEstimate>;
  estimateGasBatch(request: { chainId: Hex; from: Hex; transactions: NestedTransaction[] }): Promise<GasBatchEstimate>;
  estimateGasFee(request: {
    transactionParams: TransactionParams;
    chainId?: Hex;
    networkClientId?: string;
  }): Promise<{ estimates: GasFeeEstimates }>;
  getLayer1GasFee(request: {
    chainId?: Hex;
    networkClientId?: string;
    transactionParams: TransactionParams;
  }): Promise<Hex | undefined>;
  getGasFeeTokens(request: { chainId: Hex; data?: Hex; from: Hex; to: Hex; value?: Hex }): Promise<GasFeeToken[]>;
  failTransaction(transactionId: string, error: Error): void;
  getNonceLock(address: string, networkClientId: string): Promise<NonceLock>;
  getTransactions(search?: TransactionSearch): TransactionMeta[];
  isAtomicBatchSupported(request: { address: Hex; chainIds?: Hex[] }): Promise<AtomicBatchSupport[]>;
  /**
   * Records what a relay is about to get, or has got. Resolves when that is on disk, and throws if it may not be
   * sent.
   */
  noteRelaySubmission(transactionId: string, relay: RelaySubmission): Promise<void>;
  /** Replaces the record with the same id. The note is written to the debug log. */
  updateTransaction(transactionMeta: TransactionMeta, note: string): void;
  wipeTransactions(filter?: { address?: string; chainId?: string }): void;
};

export type TransactionControllerActions =
  | ControllerGetStateAction<'TransactionController', TransactionControllerState>
  | ActionsOf<'TransactionController', TransactionControllerMethods>;

type WithTransaction = { transactionMeta: TransactionMeta };

export type TransactionControllerEvents =
  | ControllerStateChangeEvent<'TransactionController', TransactionControllerState>
  | EventsOf<
      'TransactionController',
      {
        unapprovedTransactionAdded: [transactionMeta: TransactionMeta];
        transactionApproved: [event: WithTransaction & { actionId?: string }];
        transactionSubmitted: [event: WithTransaction & { actionId?: string }];
        transactionConfirmed: [transactionMeta: TransactionMeta];
        transactionDropped: [event: WithTransaction];
        transactionFailed: [event: WithTransaction & { actionId?: string; error: string }];
        transactionRejected: [event: WithTransaction & { actionId?: string }];
        transactionFinished: [transactionMeta: TransactionMeta];
        transactionStatusUpdated: [event: WithTransaction];
        speedupTransactionAdded: [transactionMeta: TransactionMeta];
        postTransactionBalanceUpdated: [event: WithTransaction & { approvalTransactionMeta?: TransactionMeta }];
        transactionNewSwap: [event: WithTransaction];
        transactionNewSwapApproval: [event: WithTransaction];
        transactionNewSwapAndSend: [event: WithTransaction];
      }
    >;
