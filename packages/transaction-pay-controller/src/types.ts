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

// Every amount below is a decimal string without exponent. `raw` counts the token's smallest unit, `human` whole
// tokens; `usd` is in dollars and `fiat` in the user's currency.

export type TransactionPayFiatValue = { fiat: string; usd: string };
export type TransactionPayAmount = TransactionPayFiatValue & { human: string; raw: string };

export type TransactionPayRequiredToken = {
  /** The token's contract, or the chain's native address. */
  address: Hex;
  chainId: Hex;
  amountRaw: string;
  amountHuman: string;
  amountUsd: string;
  /** Quotes may deliver less than `amountRaw`. */
  allowUnderMinimum: boolean;
  /** Skipped if the account already has enough of this token; the user did not choose this amount. */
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
  /** The address of the required token, spelt as in `tokens`; in a post-quote record the token that arrives. */
  targetTokenAddress: Hex;
  /** In the payment token; in a post-quote record, in the token that the transaction delivers. */
  sourceAmountRaw: string;
  /** These three are set only in a post-quote record: what the transaction delivers, and on which chain. */
  sourceBalanceRaw?: string;
  sourceChainId?: Hex;
  sourceTokenAddress?: Hex;
};

export type TransactionPayRampsQuote = RampsQuote;

export type TransactionPayFiatPayment = {
  /** The amount that the user typed. */
  amountFiat?: string;
  /** If set, only the Fiat strategy is used. */
  selectedPaymentMethodId?: string;
  rampsQuote?: TransactionPayRampsQuote;
  caipAssetId?: string;
  /** Set once the user has placed the order. */
  orderId?: string;
  /** The providers' checkout pages that were opened, in order: the user may have paid on any of them. */
  checkouts?: readonly TransactionPayFiatCheckout[];
};

export type TransactionPayFiatCheckout = {
  providerCode: string;
  walletAddress: string;
  orderId?: string;
  /** The quote that the checkout was opened with. */
  rampsQuote: TransactionPayRampsQuote;
  caipAssetId: string;
  amountFiat?: string;
};

/** A provider's page on which the user may have paid. It outlives the transaction for which it was opened. */
export type TransactionPayLeftCheckout = Omit<TransactionPayFiatCheckout, 'rampsQuote'> & {
  transactionId: string;
  providerName: string;
  /** What the user was asked to pay, in dollars. */
  amountIn: TransactionPayRampsQuote['quote']['amountIn'];
  /** In milliseconds. */
  openedAt: number;
  /** The user has said that they did not pay there. */
  isUnpaid?: boolean;
};

export type TransactionPayTotals = {
  fees: {
    nembra: TransactionPayFiatValue;
    provider: TransactionPayFiatValue;
    sourceNetwork: { estimate: TransactionPayAmount; max: TransactionPayAmount };
    targetNetwork: TransactionPayFiatValue;
  };
  /** The value that arrives. */
  targetAmount: TransactionPayFiatValue;
  /** Everything that the user pays, fees included. */
  total: TransactionPayFiatValue;
};

/** How one transaction is paid. */
export type TransactionPayData = {
  tokens: TransactionPayRequiredToken[];
  fiatPayment: TransactionPayFiatPayment;
  /** A quote update is running. */
  isLoading: boolean;
  paymentToken?: TransactionPayPaymentToken;
  sourceAmounts?: TransactionPaySourceAmount[];
  /** The amount to spend is unknown, because the payment token has no price at the moment. */
  isUnpriced?: boolean;
  quotes?: TransactionPayQuote[];
  /** There are no quotes, and at least one provider could not be reached. */
  isUnanswered?: boolean;
  /** There are no quotes, and at least one failed the wallet's checks, for example because of an unknown contract. */
  isRefused?: boolean;
  quotesLastUpdated?: number;
  totals?: TransactionPayTotals;
  /** The whole balance of the payment token is to be spent. */
  isMaxAmount?: boolean;
  /** The transaction delivers tokens, and the quote converts them into the payment token. */
  isPostQuote?: boolean;
  /** The account that pays instead of the transaction's sender. */
  accountOverride?: Hex;
  paymentOverride?: PaymentOverride;
};

/** `transactionData` contains signed delegations: never store or log it. */
export type TransactionPayControllerState = {
  transactionData: Record<string, TransactionPayData>;
  leftCheckouts: TransactionPayLeftCheckout[];
};

/** The request for one required token. A strategy may add its own fields to a copy. */
export type TransactionPayQuoteRequest = {
  /** The paying account. */
  from: Hex;
  sourceChainId: Hex;
  sourceTokenAddress: Hex;
  sourceTokenAmount: string;
  sourceBalanceRaw: string;
  targetChainId: Hex;
  targetTokenAddress: Hex;
  /** "0" if a smaller amount may arrive, and in post-quote requests. */
  targetAmountMinimum: string;
  isMaxAmount?: boolean;
  isPostQuote?: boolean;
  /** False when the transaction's own calls cannot run together with those of the strategy. */
  atomic?: boolean;
  paymentOverride?: PaymentOverride;
  /** The account that gets the money back if the payment cannot be filled. */
  refundTo?: Hex;
  isHyperliquidSource?: boolean;
  isPolymarketDepositWallet?: boolean;
  /** Overrides `isPostQuote` in deciding whether the transaction's own calls are left out of the quote. */
  skipProcessTransactions?: boolean;
  /** The receiver of the output, if it is not `from`. */
  recipient?: Hex;
  hyperliquidActivationFeeUsd?: string;
};

export type TransactionPayFees = {
  nembra: TransactionPayFiatValue;
  provider: TransactionPayFiatValue;
  sourceNetwork: { estimate: TransactionPayAmount; max: TransactionPayAmount };
  targetNetwork: TransactionPayFiatValue;
  /** The gas is paid in the source token. */
  isSourceGasFeeToken?: boolean;
  /** The seller's fee for a card or bank payment. */
  providerFiat?: TransactionPayFiatValue;
};

export type TransactionPayQuote<Original = unknown> = {
  strategy: TransactionPayStrategy;
  request: TransactionPayQuoteRequest;
  sourceAmount: TransactionPayAmount;
  targetAmount: TransactionPayFiatValue;
  /** The arriving amount in whole tokens, if the token has no known price. */
  unpricedTarget?: string;
  /** What the provider pays, to which account, on which chain, and at least how much in smallest units. */
  arrival?: { account: Hex; chainId: Hex; token: Hex; amount: string };
  /** The value that arrives beyond the required amount. */
  dust: TransactionPayFiatValue;
  /** In seconds; 0 if the provider gives no estimate. */
  estimatedDuration: number;
  fees: TransactionPayFees;
  /** What the strategy needs to execute the quote. Null if there is nothing to do. */
  original: Original;
};

/** Given to a strategy with every request. */
type PayStrategyRequest = {
  messenger: TransactionPayControllerMessenger;
  /** The transaction to pay for. */
  transaction: TransactionMeta;
  /** Whether the paying account can sign EIP-7702 authorizations. */
  accountSupports7702: boolean;
};

export type PayStrategyQuotesRequest = PayStrategyRequest & {
  requests: TransactionPayQuoteRequest[];
  /** Aborted when a newer update for this transaction starts. */
  signal: AbortSignal;
  from: Hex;
  /** Set only for payments with money. */
  fiatPaymentMethod?: string;
  /** The paying money has not been bought yet, so a failed simulation says nothing. */
  isUnfunded?: boolean;
};

/**
 * The strategy's journal, stored with the transaction. Everything that is needed to continue after the app was killed
 * must be written here before an irreversible step.
 */
export type PaymentJournal = {
  /**
   * Replaces the previous note. Resolves once it is stored; throws if the transaction has ended meanwhile, and then
   * nothing may be sent. Plain data only, without signatures. `isUnderWay` means that money has left or may have left,
   * and the user need not wait on the screen.
   */
  note(progress: Json, options?: { isUnderWay?: boolean }): Promise<void>;
};

type PayStrategyRunRequest = PayStrategyRequest & {
  journal: PaymentJournal;
  /** Aborted when the wallet is torn down. A pending wait then neither resolves nor rejects: see `followPayment`. */
  signal: AbortSignal;
};

export type PayStrategyExecuteRequest<Original = unknown> = PayStrategyRunRequest & {
  /** The quotes that the user saw, all of this strategy. */
  quotes: TransactionPayQuote<Original>[];
  /** The transaction would be sent through the smart transactions relay. */
  isSmartTransaction: boolean;
};

export type PayStrategyResumeRequest = PayStrategyRunRequest & {
  /** The last note from an earlier run of the app. It was read from storage: check its shape. */
  progress: Json;
};

/** The hash to store on the paid transaction. It may belong to another chain. */
export type PayStrategyResult = { transactionHash: Hex | undefined };

/** One way to pay. A new instance is made for every call, so it must keep no state. */
export type PayStrategy<Original = unknown> = {
  /** Whether the strategy can be used for this request. Absent means yes. */
  supports?(request: PayStrategyQuotesRequest): boolean;
  getQuotes(request: PayStrategyQuotesRequest): Promise<TransactionPayQuote<Original>[]>;
  /**
   * Resolves once the money has arrived; the controller then sets `isIntentComplete`. Throws only if no money has left,
   * or if it certainly will not arrive (`PaymentRefundedError` if it came back). While the result is unknown, it waits.
   */
  execute(request: PayStrategyExecuteRequest<Original>): Promise<PayStrategyResult>;
  /**
   * Continues from the journal after a restart, under the same rules as `execute`. The wallet is unlocked. It must not
   * send anything that may have been sent before.
   */
  resume(request: PayStrategyResumeRequest): Promise<PayStrategyResult>;
  /** Calls to add to the paid transaction's record. */
  getBatchTransactions?(): Json[];
  checkQuoteSupport?(request: PayStrategyQuotesRequest): boolean;
  /** After how many milliseconds quotes are stale, if not the default. */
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
  /** The account that must receive the money for the calls to work. */
  recipient?: Hex;
  authorizationList?: SignedAuthorization[];
};

/** The tokens that a transaction needs, if its own data does not show them. */
export type AmountData = {
  tokens: (Pick<TransactionPayRequiredToken, 'address' | 'chainId' | 'amountRaw'> &
    Partial<Pick<TransactionPayRequiredToken, 'allowUnderMinimum' | 'skipIfBalance'>>)[];
};

export type PolymarketCallbacks = {
  /** False for the older kind of trading wallet, which pays by itself. */
  ownsDepositWallet(request: { eoa: Hex }): Promise<boolean>;
  getDepositWalletAddress(request: { eoa: Hex }): Promise<Hex>;
  submitDepositWalletBatch(request: {
    eoa: Hex;
    depositWallet: Hex;
    calls: { target: Hex; value: string; data: Hex }[];
  }): Promise<{ sourceHash: Hex }>;
};

/** The services whose quotes contain calls for the wallet to send. */
export type PayServiceName = 'relay' | 'across' | 'server';

/** The base URLs of the outside services, without a trailing slash. Flags may override single paths. */
export type PayServices = {
  relayUrl: string;
  acrossUrl: string;
  intentsUrl: string;
  /** The exchange whose balance can be used to pay. */
  hyperliquidUrl: string;
  /** The address of the product's own dollar, by hex chain id. */
  kusdAddresses: Readonly<Record<Hex, Hex>>;
  /** The origins that signatures for the intents server may be posted to. */
  signatureOrigins: readonly string[];
  /** Whether the build allows a service to call a contract, or to have it approved for tokens. */
  isAllowedContract(service: PayServiceName, chainId: Hex, address: Hex): boolean;
};

export type UpdatePaymentTokenRequest = {
  transactionId: string;
  tokenAddress: Hex;
  chainId: Hex;
  /** Needed for a token that the wallet does not hold yet, such as the one that a withdrawal should arrive as. */
  tokenInfo?: { symbol: string; decimals: number };
  /** The special source, or receiver, of the token, if it is not one of the user's accounts. */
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
  /** Sets the payment token or, with `isPostQuote`, the token that arrives. Throws for an unknown token. */
  updatePaymentToken(request: UpdatePaymentTokenRequest): void;
  /** Sets the given fields; `undefined` clears one. */
  updateTransactionConfig(request: UpdateTransactionConfigRequest): void;
  /** Throws "Transaction not found". */
  updateFiatPayment(request: UpdateFiatPaymentRequest): void;
  updateLeftCheckouts(change: (checkouts: readonly TransactionPayLeftCheckout[]) => TransactionPayLeftCheckout[]): void;

  // Used by the strategies.
  getDelegationTransaction(request: {
    transaction: TransactionMeta;
    isSubsidized?: boolean;
    /** How long the delegation can be used. */
    validForSeconds?: number;
  }): Promise<DelegationTransaction>;
  getPaymentOverrideData(request: PaymentOverrideRequest): Promise<PaymentOverrideData>;
  getServices(): PayServices;
  polymarketGetDepositWalletAddress: PolymarketCallbacks['getDepositWalletAddress'];
  polymarketOwnsDepositWallet: PolymarketCallbacks['ownsDepositWallet'];
  polymarketSubmitDepositWalletBatch: PolymarketCallbacks['submitDepositWalletBatch'];

  // Used by the publish hook.
  /**
   * Executes the quotes of an approved transaction. Undefined without quotes: the transaction then needs no payment.
   */
  executePayment(request: {
    transaction: TransactionMeta;
    isSmartTransaction: boolean;
  }): Promise<PayStrategyResult | undefined>;
  /** Follows a payment that was started in an earlier run of the app. */
  resumePayment(request: { transaction: TransactionMeta }): Promise<PayStrategyResult>;
};

export type TransactionPayControllerActions =
  | ControllerGetStateAction<'TransactionPayController', TransactionPayControllerState>
  | ActionsOf<'TransactionPayController', TransactionPayControllerMethods>;
export type TransactionPayControllerEvents = ControllerStateChangeEvent<
  'TransactionPayController',
  TransactionPayControllerState
>;

/** The controller's own actions and events, and those that it and its strategies use. */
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
  /** The amount to pay when the whole balance of a payment override is spent. */
  resolveSourceAmount?: (
    transactionData: Pick<TransactionPayData, 'isMaxAmount' | 'paymentOverride'>,
  ) => { sourceAmountRaw: string } | undefined;
};
