import type {
  AccountTrackerControllerState,
  CurrencyRateControllerState,
  TokenBalancesControllerState,
  TokenRatesControllerState,
  TokensControllerState,
} from '@nembra/asset-records';
import type { AssetsControllerActions, AssetsControllerEvents } from '@nembra/assets-controller';
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';
import type { GasFeeControllerActions } from '@nembra/gas-fee-controller';
import type { KeyringControllerActions, KeyringControllerEvents } from '@nembra/keyring-controller';
import type { NetworkControllerActions } from '@nembra/network-controller';
import type { Hex, Json } from '@nembra/primitives';
import type { RampsControllerActions, RampsQuote } from '@nembra/ramps-controller';
import type { RemoteFeatureFlagControllerActions } from '@nembra/remote-feature-flag-controller';
import type {
  SignedAuthorization,
  TransactionControllerActions,
  TransactionControllerEvents,
  TransactionMeta,
} from '@nembra/transaction-controller';
import type { VigiloApiServiceActions } from '@nembra/vigilo-api-service';
import type { PaymentOverride, TransactionPayStrategy } from './constants';

// Every amount below is a decimal text in plain notation. `raw` counts the token's smallest unit, `human` whole tokens;
// `usd` is in dollars and `fiat` in the user's currency.

export type TransactionPayFiatValue = { fiat: string; usd: string };
export type TransactionPayAmount = TransactionPayFiatValue & { human: string; raw: string };

export type TransactionPayRequiredToken = {
  /** The contract, or the chain's native address. */
  address: Hex;
  chainId: Hex;
  amountRaw: string;
  amountHuman: string;
  amountUsd: string;
  /** Quotes may deliver less than `amountRaw`. */
  allowUnderMinimum: boolean;
  /** Left out when the account already has enough of it; no amount that the user chose. */
  skipIfBalance: boolean;
};

export type TransactionPayPaymentToken = {
  address: Hex;
  chainId: Hex;
  symbol: string;
  decimals: number;
  balanceRaw: string;
  balanceHuman: string;
  balanceFiat: string;
  balanceUsd: string;
};

export type TransactionPaySourceAmount = {
  /** The required token that this pays for, spelt as there; in a post-quote record the token that arrives. */
  targetTokenAddress: Hex;
  /** Of the payment token; in a post-quote record of the token that the transaction delivers. */
  sourceAmountRaw: string;
  /** The last three only in a post-quote record: what the transaction delivers, and where. */
  sourceBalanceRaw?: string;
  sourceChainId?: Hex;
  sourceTokenAddress?: Hex;
};

export type TransactionPayRampsQuote = RampsQuote;

export type TransactionPayFiatPayment = {
  /** As the user typed it. */
  amountFiat?: string;
  /** When set, only the Fiat strategy is asked. */
  selectedPaymentMethodId?: string;
  rampsQuote?: TransactionPayRampsQuote;
  caipAssetId?: string;
  /** Set once the user has placed the order. */
  orderId?: string;
  /** The providers' pages that were opened, in turn: whoever has left one may have paid there. */
  checkouts?: readonly TransactionPayFiatCheckout[];
};

export type TransactionPayFiatCheckout = {
  providerCode: string;
  walletAddress: string;
  orderId?: string;
  /** What was bought there, and for which typed amount. */
  rampsQuote: TransactionPayRampsQuote;
  caipAssetId: string;
  amountFiat?: string;
};

export type TransactionPayTotals = {
  fees: {
    nembra: TransactionPayFiatValue;
    provider: TransactionPayFiatValue;
    sourceNetwork: { estimate: TransactionPayAmount; max: TransactionPayAmount };
    targetNetwork: TransactionPayFiatValue;
  };
  /** What arrives. */
  targetAmount: TransactionPayFiatValue;
  /** All that leaves, fees included. */
  total: TransactionPayFiatValue;
};

/** How one transaction is to be paid. */
export type TransactionPayData = {
  tokens: TransactionPayRequiredToken[];
  fiatPayment: TransactionPayFiatPayment;
  /** A quote update runs. */
  isLoading: boolean;
  paymentToken?: TransactionPayPaymentToken;
  sourceAmounts?: TransactionPaySourceAmount[];
  /** How much has to be spent is not known, as the payment token has no price now. */
  isUnpriced?: boolean;
  quotes?: TransactionPayQuote[];
  /** There are no quotes, and somebody who may have some could not be reached. */
  isUnanswered?: boolean;
  /** There are no quotes, and somebody had one that does not pass the wallet's checks, as with a contract unknown to it. */
  isRefused?: boolean;
  quotesLastUpdated?: number;
  totals?: TransactionPayTotals;
  /** The whole balance of the payment token is spent. */
  isMaxAmount?: boolean;
  /** The transaction delivers tokens, and the quote turns them into the payment token. */
  isPostQuote?: boolean;
  /** Pays instead of the transaction's sender. */
  accountOverride?: Hex;
  paymentOverride?: PaymentOverride;
};

/** It holds signed delegations: never on the disk, never in a log. */
export type TransactionPayControllerState = { transactionData: Record<string, TransactionPayData> };

/** Asks for one required token. A strategy may add fields of its own to the copy that it quotes. */
export type TransactionPayQuoteRequest = {
  /** The account that pays. */
  from: Hex;
  sourceChainId: Hex;
  sourceTokenAddress: Hex;
  sourceTokenAmount: string;
  sourceBalanceRaw: string;
  targetChainId: Hex;
  targetTokenAddress: Hex;
  /** "0" where less may arrive, and in post-quote requests. */
  targetAmountMinimum: string;
  isMaxAmount?: boolean;
  isPostQuote?: boolean;
  /** False when the transaction's own calls cannot run together with those of the strategy. */
  atomic?: boolean;
  paymentOverride?: PaymentOverride;
  /** Where a payment goes back to that cannot be filled. */
  refundTo?: Hex;
  isHyperliquidSource?: boolean;
  isPolymarketDepositWallet?: boolean;
  /** Decides instead of `isPostQuote` whether the transaction's own calls are left out of the quote. */
  skipProcessTransactions?: boolean;
  /** Who receives the output, when it is not `from`. */
  recipient?: Hex;
  hyperliquidActivationFeeUsd?: string;
};

export type TransactionPayFees = {
  nembra: TransactionPayFiatValue;
  provider: TransactionPayFiatValue;
  sourceNetwork: { estimate: TransactionPayAmount; max: TransactionPayAmount };
  targetNetwork: TransactionPayFiatValue;
  /** The source token pays the source network. */
  isSourceGasFeeToken?: boolean;
  /** What the seller of a coin takes for a card or bank payment. */
  providerFiat?: TransactionPayFiatValue;
};

export type TransactionPayQuote<Original = unknown> = {
  strategy: TransactionPayStrategy;
  request: TransactionPayQuoteRequest;
  sourceAmount: TransactionPayAmount;
  targetAmount: TransactionPayFiatValue;
  /** What arrives, in whole tokens, where nobody knows what one is worth. */
  unpricedTarget?: string;
  /** Whom the provider pays, in which token of which chain, and how much at least, in smallest units. */
  arrival?: { account: Hex; chainId: Hex; token: Hex; amount: string };
  /** What arrives beyond what is needed. */
  dust: TransactionPayFiatValue;
  /** In seconds; 0 when the provider tells nothing. */
  estimatedDuration: number;
  fees: TransactionPayFees;
  /** All that the strategy needs to carry the quote out. Null in a quote for which nothing has to be done. */
  original: Original;
};

/** What a strategy may count on whenever it is asked. */
type PayStrategyRequest = {
  messenger: TransactionPayControllerMessenger;
  /** The transaction that is paid for. */
  transaction: TransactionMeta;
  /** Whether the paying account can sign EIP-7702 authorizations. */
  accountSupports7702: boolean;
};

export type PayStrategyQuotesRequest = PayStrategyRequest & {
  requests: TransactionPayQuoteRequest[];
  /** Aborted when a newer update of the same transaction begins. */
  signal: AbortSignal;
  from: Hex;
  /** Only for payments with money. */
  fiatPaymentMethod?: string;
  /** What pays is still to be bought: that the payment fails on trial says nothing yet. */
  isUnfunded?: boolean;
};

/**
 * The strategy's diary, on the disk with the transaction. What a strategy would need to go on after the app was killed
 * stands in it before the step that cannot be taken back.
 */
export type PaymentJournal = {
  /**
   * Replaces what was noted before. Resolves once it is on the disk, and fails if the transaction has ended meanwhile:
   * nothing may be sent then. Plain data only, without signatures. `isUnderWay` says that something has left or may have
   * left; the user need not watch any longer.
   */
  note(progress: Json, options?: { isUnderWay?: boolean }): Promise<void>;
};

type PayStrategyRunRequest = PayStrategyRequest & {
  journal: PaymentJournal;
  /** Aborted when the wallet is torn down. Whoever waits then neither succeeds nor fails: see `followPayment`. */
  signal: AbortSignal;
};

export type PayStrategyExecuteRequest<Original = unknown> = PayStrategyRunRequest & {
  /** As the user saw them, all of this strategy. */
  quotes: TransactionPayQuote<Original>[];
  /** The transaction would go through the relay for smart transactions. */
  isSmartTransaction: boolean;
};

export type PayStrategyResumeRequest = PayStrategyRunRequest & {
  /** The last note of an earlier run of the app. It comes from the disk: check its shape. */
  progress: Json;
};

/** The hash that the record of the paid transaction gets. It may be of another chain. */
export type PayStrategyResult = { transactionHash: Hex | undefined };

/** One way to pay. A new one is made for every call, so it keeps nothing. */
export type PayStrategy<Original = unknown> = {
  /** Whether it may be asked at all. Absent means yes. */
  supports?(request: PayStrategyQuotesRequest): boolean;
  getQuotes(request: PayStrategyQuotesRequest): Promise<TransactionPayQuote<Original>[]>;
  /**
   * Resolves once the money has arrived; the controller then sets `isIntentComplete`. Fails only when nothing has left,
   * or when it is certain that what has left does not arrive (`PaymentRefundedError` when it came back). While nobody
   * knows, it waits.
   */
  execute(request: PayStrategyExecuteRequest<Original>): Promise<PayStrategyResult>;
  /**
   * Goes on after a restart with what the journal holds, under the same rules as `execute`. The wallet is unlocked. It
   * sends nothing that may have been sent before.
   */
  resume(request: PayStrategyResumeRequest): Promise<PayStrategyResult>;
  /** Calls to attach to the record of the paid transaction. */
  getBatchTransactions?(): Json[];
  checkQuoteSupport?(request: PayStrategyQuotesRequest): boolean;
  /** Milliseconds after which quotes are stale, where it is not the usual time. */
  getRefreshInterval?(request: { chainId: Hex; messenger: TransactionPayControllerMessenger }): number | undefined;
};

export type PaymentCall = { to: Hex; data: Hex; value?: Hex };

export type DelegationTransaction = { to: Hex; data: Hex; value: Hex; authorizationList?: SignedAuthorization[] };

export type PaymentOverrideRequest = {
  /** In whole tokens. */
  amount: string;
  transaction: TransactionMeta;
  transactionData: TransactionPayData;
};
export type PaymentOverrideData = {
  calls: PaymentCall[];
  /** Who must receive the funds for the calls to work. */
  recipient?: Hex;
  authorizationList?: SignedAuthorization[];
};

/** What a transaction needs, where its own data does not tell. */
export type AmountData = {
  tokens: (Pick<TransactionPayRequiredToken, 'address' | 'chainId' | 'amountRaw'> &
    Partial<Pick<TransactionPayRequiredToken, 'allowUnderMinimum' | 'skipIfBalance'>>)[];
};

export type PolymarketCallbacks = {
  /** False for an owner whose trading wallet is of the older kind, and pays by itself. */
  ownsDepositWallet(request: { eoa: Hex }): Promise<boolean>;
  getDepositWalletAddress(request: { eoa: Hex }): Promise<Hex>;
  submitDepositWalletBatch(request: {
    eoa: Hex;
    depositWallet: Hex;
    calls: { target: Hex; value: string; data: Hex }[];
    /** Asked after each signature. Its failure keeps the calls back. */
    lookAgain?: () => Promise<void>;
  }): Promise<{ sourceHash: Hex }>;
};

/** Who builds quotes whose calls the wallet sends. */
export type PayServiceName = 'relay' | 'across' | 'server';

/** The addresses of the outside services, without a slash at the end. Flags may name others for single paths. */
export type PayServices = {
  relayUrl: string;
  acrossUrl: string;
  intentsUrl: string;
  /** Of the exchange whose funds can pay. */
  hyperliquidUrl: string;
  /** The product's own dollar, by hex chain id. */
  kusdAddresses: Readonly<Record<Hex, Hex>>;
  /** Where signatures that the intents server asks for may be posted. */
  signatureOrigins: readonly string[];
  /** Whether the build names a contract as one that a service may have called, or allowed to take tokens. */
  isAllowedContract(service: PayServiceName, chainId: Hex, address: Hex): boolean;
};

export type UpdatePaymentTokenRequest = {
  transactionId: string;
  tokenAddress: Hex;
  chainId: Hex;
  /** For a token that the wallet does not hold yet, as when a withdrawal is to arrive as it. */
  tokenInfo?: { symbol: string; decimals: number };
  /** Whose token it is, or to whom it goes, where that is none of the user's accounts. */
  paymentOverride?: PaymentOverride;
};
export type UpdateTransactionConfigRequest = { transactionId: string } & Partial<
  Pick<TransactionPayData, 'isMaxAmount' | 'isPostQuote' | 'accountOverride' | 'paymentOverride'>
>;
export type UpdateFiatPaymentRequest = {
  transactionId: string;
  /** Changes the record in place. */
  callback: (fiatPayment: TransactionPayFiatPayment) => void;
};

export type TransactionPayControllerMethods = {
  /** Makes a token the payer; where `isPostQuote`, what arrives. Fails for a token that the wallet does not know. */
  updatePaymentToken(request: UpdatePaymentTokenRequest): void;
  /** Sets the fields that are named; `undefined` clears one. */
  updateTransactionConfig(request: UpdateTransactionConfigRequest): void;
  /** Fails with "Transaction not found". */
  updateFiatPayment(request: UpdateFiatPaymentRequest): void;

  // For the strategies.
  getDelegationTransaction(request: {
    transaction: TransactionMeta;
    isSubsidized?: boolean;
    /** For how long it can be used. */
    validForSeconds?: number;
  }): Promise<DelegationTransaction>;
  getPaymentOverrideData(request: PaymentOverrideRequest): Promise<PaymentOverrideData>;
  getServices(): PayServices;
  polymarketGetDepositWalletAddress: PolymarketCallbacks['getDepositWalletAddress'];
  polymarketOwnsDepositWallet: PolymarketCallbacks['ownsDepositWallet'];
  polymarketSubmitDepositWalletBatch: PolymarketCallbacks['submitDepositWalletBatch'];

  // For the publish hook.
  /** Carries out the quotes of an approved transaction. Nothing without quotes: the transaction then pays itself. */
  executePayment(request: {
    transaction: TransactionMeta;
    isSmartTransaction: boolean;
  }): Promise<PayStrategyResult | undefined>;
  /** Follows a payment that an earlier run of the app began. */
  resumePayment(request: { transaction: TransactionMeta }): Promise<PayStrategyResult>;
};

export type TransactionPayControllerActions =
  | ControllerGetStateAction<'TransactionPayController', TransactionPayControllerState>
  | ActionsOf<'TransactionPayController', TransactionPayControllerMethods>;
export type TransactionPayControllerEvents = ControllerStateChangeEvent<
  'TransactionPayController',
  TransactionPayControllerState
>;

/** Its own names, and those of others that it and its strategies use. */
export type TransactionPayControllerMessenger = Messenger<
  'TransactionPayController',
  | TransactionPayControllerActions
  | AssetsControllerActions
  | ControllerGetStateAction<'AccountTrackerController', AccountTrackerControllerState>
  | ControllerGetStateAction<'CurrencyRateController', CurrencyRateControllerState>
  | ControllerGetStateAction<'TokenBalancesController', TokenBalancesControllerState>
  | ControllerGetStateAction<'TokenRatesController', TokenRatesControllerState>
  | ControllerGetStateAction<'TokensController', TokensControllerState>
  | GasFeeControllerActions
  | KeyringControllerActions
  | NetworkControllerActions
  | RampsControllerActions
  | RemoteFeatureFlagControllerActions
  | TransactionControllerActions
  | VigiloApiServiceActions,
  | TransactionPayControllerEvents
  | AssetsControllerEvents
  | ControllerStateChangeEvent<'CurrencyRateController', CurrencyRateControllerState>
  | ControllerStateChangeEvent<'TokenRatesController', TokenRatesControllerState>
  | ControllerStateChangeEvent<'TokensController', TokensControllerState>
  | KeyringControllerEvents
  | TransactionControllerEvents
>;

export type TransactionPayControllerOptions = {
  messenger: TransactionPayControllerMessenger;
  state?: Partial<TransactionPayControllerState>;
  services: PayServices;
  getAmountData?: (transaction: TransactionMeta) => AmountData | undefined;
  getDelegationTransaction: TransactionPayControllerMethods['getDelegationTransaction'];
  getPaymentOverrideData?: TransactionPayControllerMethods['getPaymentOverrideData'];
  getStrategiesForTransaction?: (transaction: TransactionMeta) => string[] | undefined;
  getStrategyForTransaction?: (transaction: TransactionMeta) => string | undefined;
  polymarket?: PolymarketCallbacks;
  /** The amount of a payment with all that a special source of funds has. */
  resolveSourceAmount?: (
    transactionData: Pick<TransactionPayData, 'isMaxAmount' | 'paymentOverride'>,
  ) => { sourceAmountRaw: string } | undefined;
};
