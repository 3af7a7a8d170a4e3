import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  EventsOf,
  TraceSpan,
} from '@nembra/controller-host';
import type { Hex, Json } from '@nembra/primitives';
import type { SentNote } from './pending/sentMeanwhile';
import type { Spending } from './pending/spentMeanwhile';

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
  /** A received transaction. */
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

/** Amounts and fees are hex texts in wei. */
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
export type SimulationData = {
  nativeBalanceChange?: BalanceChange;
  tokenBalanceChanges: TokenBalanceChange[];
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

/** The fees that a request named, kept as they came. */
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

/** How a transaction is paid with another token, from another chain or with money. Amounts are in US dollars. */
export type NembraPay = {
  strategy?: string;
  /** The token that pays; where `isPostQuote`, the one that arrives. */
  chainId?: Hex;
  tokenAddress?: Hex;
  isPostQuote?: boolean;
  /** The special source of funds that pays, or takes what arrives. Absent where that is one of the user's accounts. */
  paymentOverride?: string;
  bridgeFeeFiat?: string;
  networkFeeFiat?: string;
  targetFiat?: string;
  totalFiat?: string;
  /**
   * Only the service says so. `unseen`: the payment has arrived. `returning`: it sends the money back, which the chain does
   * not show yet.
   */
  claim?: 'unseen' | 'returning';
  /** The money by which the chain has told the end: no other payment may be told by the same. */
  settled?: { end: 'arrival' | 'refund'; time: number; hash?: string };
  /** What has left the account. */
  sourceHash?: Hex;
  /** The purchase that pays, and for which of the user's accounts it was made. */
  fiat?: { provider?: string; orderId?: string; account?: Hex };
  /** What the strategy needs to follow the payment after a restart. No signature may stand in it. */
  progress?: Json;
};

/** A payment in the hands of a relay, and what the wallet needs to learn from the chain what became of it. */
export type RelaySubmission = {
  /**
   * `pay`: other transactions and other services carry it out, and `nembraPay` tells which. `predict`: the wallet that
   * trades for the account on a prediction market.
   */
  by: 'delegation' | 'smartTransaction' | 'pay' | 'predict';
  /** When it was signed for the relay. */
  time: number;
  /** The relay's name for it. Absent until the relay has answered. */
  uuid?: string;
  /** The relay has it, or may have it. */
  isHandedOver?: boolean;
  /** All forms in which a smart transaction may be published; they share one nonce. */
  hashes?: Hex[];
  /** Signed payments to oneself, which use the nonces of all that was submitted when the relay leaves them unused. */
  cancellations?: Hex[];
  /** What the chain knows a delegation by, and the span in which it can be used: a block, and a block's time in seconds. */
  delegation?: { hash: Hex; fromBlock: Hex; expiresAt: number; isUpgrade: boolean };
  /** What the chain knows the calls of a trading wallet by: a piece of what carries them. Times are in seconds. */
  batch?: { wallet: Hex; mark: Hex; fromBlock: Hex; expiresAt: number };
};

/** The wallet's record of one transaction. */
export type TransactionMeta = {
  id: string;
  chainId: Hex;
  networkClientId: string;
  status: TransactionStatus;
  /** When it was made; orders the list. */
  time: number;
  txParams: TransactionParams;
  type?: TransactionType;

  actionId?: string;
  batchId?: Hex;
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
  /** Signed and sent by other means than the usual flow. */
  isExternalSign?: boolean;
  /** Done by other means, perhaps on another chain: no receipt is awaited. */
  isIntentComplete?: boolean;
  /** A relay sends it, and only the relay can replace it. */
  isSmartTransaction?: boolean;
  nembraPay?: NembraPay;
  nestedTransactions?: NestedTransaction[];
  /** The transaction whose payment this one is a step of. */
  paysFor?: string;
  /** What a dapp needs the sender to hold, wherever it comes from. */
  requiredAssets?: Json[];
  requiredTransactionIds?: string[];
  txParamsOriginal?: TransactionParams;

  baseFeePerGas?: Hex;
  error?: TransactionError;
  hash?: Hex;
  isTransfer?: boolean;
  /** Approved in an earlier run of the app, and not signed: it leaves when its owner signs it. */
  isAwaitingSigner?: boolean;
  /** Its last look before the signature ends with the run of the app, and so does the payment. */
  canLapse?: boolean;
  /** Published without an answer: no node is known to have it. */
  isUnacknowledged?: boolean;
  /** What the account had sent when its owner was asked: another device may send the same since. */
  sentBefore?: SentNote;
  /** A nonce before its own that nobody uses: no block takes the transaction until somebody does. */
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

  /** What a payment sent, kept by whoever made it. */
  transferInformation?: Record<string, Json>;
};

/** The gas limit and the prices with which one call of a batch is shown and signed. */
export type CallCost = Pick<TransactionParams, 'gasPrice' | 'maxFeePerGas' | 'maxPriorityFeePerGas'> & {
  gas: Hex;
  layer1GasFee?: Hex;
};

export type TransactionBatchMeta = {
  id: Hex;
  /** One for each call, in their order. */
  callCosts: CallCost[];
  chainId: Hex;
  from: Hex;
  /** The limits of all calls together. */
  gas?: Hex;
  gasFeeEstimates?: GasFeeEstimates;
  isInternal?: boolean;
  networkClientId: string;
  origin?: string;
  /** What all its calls together would do. */
  simulationData?: SimulationData;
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

/** Publishes a signed transaction by other means. Without a hash the controller sends it to the node itself. */
export type PublishHook = (transactionMeta: TransactionMeta, rawTx: Hex) => Promise<PublishHookResult>;
export type PublishHookResult = { transactionHash?: string | null } | undefined;

export type AddTransactionOptions = {
  networkClientId: string;
  actionId?: string;
  assetsFiatValues?: TransactionMeta['assetsFiatValues'];
  batchId?: Hex;
  deviceConfirmedOn?: WalletDevice;
  disableGasBuffer?: boolean;
  excludeNativeTokenForFee?: boolean;
  /** The token that pays the fee. */
  gasFeeToken?: Hex;
  /** The most that the fee may be, in the token's smallest unit, where the user is not asked. */
  gasFeeTokenLimit?: Hex;
  isGasFeeSponsored?: boolean;
  isInternal?: boolean;
  /** Only store the record: no approval, no signature, no publishing. */
  isStateOnly?: boolean;
  /**
   * For a payment that another phone may make, or that may run out: fails with a `NoLongerDueError` once it is not due.
   * Asked now and then while the question is open, which is then withdrawn, and once more between the yes and the
   * signature, where every failure ends the payment. Where the user is not asked, it is asked beside the signature.
   */
  lookAgain?: () => Promise<void>;
  method?: string;
  /** The calls of which an atomic batch is made. */
  nestedTransactions?: NestedTransaction[];
  origin?: string;
  /** The transaction whose payment this one is a step of. */
  paysFor?: string;
  /** Takes the place of the publish hook that the controller was built with. */
  publishHook?: PublishHook;
  /** False to go without asking the user. */
  requireApproval?: boolean;
  requiredAssets?: Json[];
  securityAlertResponse?: Partial<SecurityAlertResponse>;
  /** What a swap brings with its transaction. */
  swaps?: { hasApproveTx?: boolean; meta?: Partial<TransactionMeta> };
  traceContext?: TraceSpan;
  type?: TransactionType;
  [option: string]: unknown;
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
  /** Looks at a call once more, by its place, when others have been confirmed before it. Its failure ends the batch. */
  checkInTurn?: (index: number) => Promise<void>;
  /** Asked once the last call has its nonce: what another device sends from then on takes the same one. */
  lookAgain?: () => Promise<void>;
  /** The transaction whose payment these calls are. */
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
  /** All below the first free one are in blocks, or wait at the node. */
  nonceDetails: { networkNonce: number; firstFreeNonce: number; pendingNonces: number[] };
  releaseLock(): void;
};

export type GasEstimate = {
  gas: Hex;
  simulationFails?: TransactionMeta['simulationFails'];
  /** Present when the chain would undo the transaction, and not when the estimate failed for another reason. */
  revert?: Json;
};
export type GasBatchEstimate = { gasLimits: number[]; totalGasLimit: number };

type SearchValue = unknown | ((value: unknown) => unknown);
export type TransactionSearch = {
  searchCriteria?: { [Field in keyof TransactionMeta | keyof TransactionParams]?: SearchValue };
  initialList?: TransactionMeta[];
  /** Keeps this many nonces, the newest ones. */
  limit?: number;
};

export type TransactionControllerMethods = {
  /**
   * Fails with a `NoLongerDueError` when another device with the account has spent as much since the user was asked, so
   * that he can decide whether that was for the same.
   */
  checkNotSpentSince(spending: Spending): Promise<void>;
  /** Reads ahead for it while the question is open, so that the user waits for less after the yes. Never fails. */
  prepareSpendingCheck(question: Pick<Spending, 'account' | 'chainId' | 'since'>): Promise<void>;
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
  /** Notes what a relay is about to get, or has got. Resolves when that is on disk, and fails if it may not be sent. */
  noteRelaySubmission(transactionId: string, relay: RelaySubmission): Promise<void>;
  /** Replaces the record with the same id; the note is for the logs. */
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
