import type { AccountTreeControllerActions, AccountTreeControllerEvents } from '@nembra/account-tree-controller';
import type { AccountsControllerActions } from '@nembra/accounts-controller';
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';
import type { KeyringControllerEvents } from '@nembra/keyring-controller';
import type { CaipChainId } from '@nembra/primitives';
import type {
  RemoteFeatureFlagControllerActions,
  RemoteFeatureFlagControllerEvents,
} from '@nembra/remote-feature-flag-controller';
import type { CardUser } from './baanx/account';
import type { CardOrder } from './baanx/CardSDK';
import type { SupportedRegions } from './CardService';
import type { FundingIdentity } from './orderAssets';
import type {
  ApplePayProvisioning,
  CardAuthResult,
  CardAuthSession,
  CardCapabilities,
  CardContactDetails,
  CardCredentials,
  CardCreditWallet,
  CardDetails,
  CardFundingSource,
  CardHomeData,
  CardLocation,
  CardPicture,
  CardPictureOptions,
  CardProviderId,
  CardRewardWallet,
  CardTokenSet,
  CardTransaction,
  CardTransactionPage,
  CardTransactionQuery,
  CardWithdrawal,
  CardWithdrawEstimation,
  CardWithdrawRequest,
  CreateCardRequest,
  DelegationChallenge,
  DelegationChallengeRequest,
  DelegationMessageRequest,
  FundingApproval,
  FundingAsset,
  GoogleWalletProvisioning,
  SpendingPrerequisiteOptions,
} from './records';

export const CARD_CONTROLLER_NAME = 'CardController';

/** Idle: nothing was requested since the session began or ended, so the card's home must start a fetch. */
export type CardHomeDataStatus = 'idle' | 'loading' | 'success' | 'error';

export type CardControllerState = {
  selectedCountry: string | null;
  /** The issuer that all calls go to. */
  activeProviderId: CardProviderId | null;
  /** The wallet's accounts that belong to a cardholder, as lower-case CAIP-10 ids. */
  cardholderAccounts: string[];
  isAuthenticated: boolean;
  providerUserId: string | null;
  /** Why the session ended, unless the user signed out. */
  lastUnauthenticatedReason: string | null;
  cardHomeData: CardHomeData | null;
  /** The address that `cardHomeData` belongs to. */
  cardHomeDataAddress: string | null;
  cardHomeDataStatus: CardHomeDataStatus;
  /** When `cardHomeData` was read, in milliseconds. A failed later request does not change it. */
  cardHomeDataReadAt: number | null;
  cardHomeDataFetchedThisSession: boolean;
  /** Data that belongs to the session with each issuer. */
  providerData: Partial<Record<CardProviderId, CardProviderData>>;
};

export type CardProviderData = {
  location?: CardLocation;
  /** The account that signed in, if the issuer uses signatures. The card spends its tokens. */
  accountAddress?: string;
  pendingFunding?: PendingFunding;
  /** An order that may not be paid yet. Creating another one would charge the user twice. */
  openOrder?: OpenCardOrder & { userId: string | null };
  openPayouts?: OpenCardPayouts & { userId: string | null };
};

export type OpenCardOrder = CardOrder & {
  /** The addresses that the user took from the payment page to pay them, and when that was first. In milliseconds. */
  receivers?: { address: string; askedAt: number }[];
};

/** The payouts of cashback and credit that may or may not have reached the issuer. */
export type OpenCardPayouts = { cashback?: OpenCardPayout; credit?: OpenCardPayout };
/** `amount` is everything that the issuer owed when the payout was requested. */
export type OpenCardPayout = { amount: string; requestedAt: number };

/** An approval that has not been reported to the issuer yet. */
export type PendingFunding = {
  /** The issuer's user that the approval belongs to. */
  userId: string | null;
  /** The id of the approval's transaction. */
  actionId: string;
  owner: string;
  network: string;
  currency: string;
  caipChainId: CaipChainId;
  decimals: number;
  delegationContract: string;
  /** In whole tokens. Only for an approval on Solana; others are found in the wallet's transactions. */
  amount?: string;
  /** The approval was reported, and the issuer refused it. */
  isRefused?: boolean;
  /** The approval before this one, also unreported. It counts again if this one is never done. */
  earlier?: PendingFunding;
};

/**
 * The operations for screens and services. Those that call an issuer throw a `CardProviderError`: with the code
 * `Unknown` if the issuer does not support the operation, and `InvalidCredentials` if the user is not signed in.
 */
export type CardControllerMethods = {
  /** The issuer that serves a country, or null. Throws while that cannot be determined. */
  resolveProviderIdForCountry(country: string): Promise<CardProviderId | null>;
  /** Activates the issuer that serves a country. If there is none, the active one stays. */
  setSelectedCountry(country: string, knownProviderId?: CardProviderId): Promise<void>;
  getCapabilities(): CardCapabilities;
  /** Starts a sign-in. `account` will sign, if the issuer uses signatures. */
  initiateAuth(request: { country: string; account?: { address: string } }): Promise<CardAuthSession>;
  /** Submits one step of the current sign-in. A failed step can be repeated. */
  submitCredentials(credentials: CardCredentials): Promise<CardAuthResult>;
  /** Cancels the current sign-in and forgets its input. */
  cancelAuth(): void;
  getValidTokens(): Promise<CardTokenSet | null>;
  validateAndRefreshSession(): Promise<{ isAuthenticated: boolean }>;
  logout(): Promise<void>;

  /** Call this after a change that a running fetch may have missed: the next fetch starts a new request. */
  invalidateFetch(): void;
  /** Fetches the selected account's card, at most once a minute unless forced. It never throws: see the status. */
  fetchCardHomeData(options?: { force?: boolean }): Promise<void>;
  getCardHomeData(address: string): Promise<CardHomeData>;

  /** Throws `NoCard` if the user has none. */
  getCardDetails(): Promise<CardDetails>;
  freezeCard(cardId: string): Promise<void>;
  unfreezeCard(cardId: string): Promise<void>;
  getCardDetailsView(options: CardPictureOptions): Promise<CardPicture>;
  getCardPinView(options: CardPictureOptions): Promise<CardPicture>;
  setCardPin(cardId: string, pin: string): Promise<void>;
  getCardSensitiveDetails(): Promise<unknown>;
  createFundingSource(): Promise<CardFundingSource>;
  getFundingSources(): Promise<CardFundingSource[]>;
  getSpendingPrerequisites(fundingSourceId: string, options: SpendingPrerequisiteOptions): Promise<unknown>;
  createCard(request: CreateCardRequest): Promise<CardDetails>;
  patchContactDetails(details: CardContactDetails): Promise<void>;
  /** The user's expected monthly spending, in whole dollars. */
  setExpectedSpend(monthlyAmount: string): Promise<void>;
  /** Makes the card spend the chosen asset first. */
  updateAssetPriority(chosen: FundingAsset, assets: readonly FundingAsset[]): Promise<void>;
  approveFunding(approval: FundingApproval): Promise<void>;
  /**
   * Lowers what the card can spend of an asset to an allowance that holds on the chain, in whole tokens. Otherwise the
   * old limit would be shown until the issuer answers again.
   */
  noteAllowance(funding: FundingIdentity, allowance: string): void;
  fetchDelegationChallenge(request: DelegationChallengeRequest): Promise<DelegationChallenge>;
  generateCardDelegationSignatureMessage(request: DelegationMessageRequest): string;
  /** Personal data: use it once and do not store it. */
  getUser(): Promise<CardUser>;
  createGoogleWalletProvisioningRequest(): Promise<GoogleWalletProvisioning>;
  createApplePayProvisioningRequest(request: Record<string, unknown>): Promise<ApplePayProvisioning>;
  getCashbackWallet(): Promise<CardRewardWallet>;
  getCashbackWithdrawEstimation(): Promise<CardWithdrawEstimation>;
  withdrawCashback(request: CardWithdrawRequest): Promise<CardWithdrawal>;
  getCreditWallet(): Promise<CardCreditWallet>;
  getCreditWithdrawEstimation(): Promise<CardWithdrawEstimation>;
  withdrawCredit(request: CardWithdrawRequest): Promise<CardWithdrawal>;
  listTransactions(query?: CardTransactionQuery): Promise<CardTransactionPage>;
  getCardTransaction(id: string): Promise<CardTransaction>;
  getSupportedRegions(providerId: CardProviderId): Promise<SupportedRegions>;
  /** For users whose country no issuer serves yet. */
  joinWaitlist(request: { email: string; country: string }): Promise<void>;
};

export type CardControllerActions =
  | ControllerGetStateAction<typeof CARD_CONTROLLER_NAME, CardControllerState>
  | ActionsOf<typeof CARD_CONTROLLER_NAME, CardControllerMethods, 'fetchCardHomeData' | 'listTransactions'>;
export type CardControllerEvents = ControllerStateChangeEvent<typeof CARD_CONTROLLER_NAME, CardControllerState>;

export type CardControllerMessenger = Messenger<
  typeof CARD_CONTROLLER_NAME,
  CardControllerActions | AccountsControllerActions | AccountTreeControllerActions | RemoteFeatureFlagControllerActions,
  CardControllerEvents | AccountTreeControllerEvents | RemoteFeatureFlagControllerEvents | KeyringControllerEvents
>;
