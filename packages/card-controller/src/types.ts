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

/** Idle: nothing has been asked since the session began or ended. Whoever shows the card then asks for it. */
export type CardHomeDataStatus = 'idle' | 'loading' | 'success' | 'error';

export type CardControllerState = {
  selectedCountry: string | null;
  /** The issuer to which all calls go. */
  activeProviderId: CardProviderId | null;
  /** The wallet's accounts that belong to a cardholder, as CAIP-10 ids in lower case. */
  cardholderAccounts: string[];
  isAuthenticated: boolean;
  providerUserId: string | null;
  /** Why the session has ended, if not by its user. */
  lastUnauthenticatedReason: string | null;
  cardHomeData: CardHomeData | null;
  /** Whose card it is that `cardHomeData` shows. */
  cardHomeDataAddress: string | null;
  cardHomeDataStatus: CardHomeDataStatus;
  /** When `cardHomeData` was read, in milliseconds: it stays when a later reading fails. */
  cardHomeDataReadAt: number | null;
  cardHomeDataFetchedThisSession: boolean;
  /** What is kept with the session of each issuer. */
  providerData: Partial<Record<CardProviderId, CardProviderData>>;
};

export type CardProviderData = {
  location?: CardLocation;
  /** The account that signed in, where one does. Its tokens are spent. */
  accountAddress?: string;
  pendingFunding?: PendingFunding;
  /** An order that may not be paid yet: another one would be paid as well. */
  openOrder?: CardOrder & { userId: string | null };
};

/** An approval of which the issuer has not been told yet. */
export type PendingFunding = {
  /** Whom the issuer is told that it belongs to. */
  userId: string | null;
  /** That of its transaction. */
  actionId: string;
  owner: string;
  network: string;
  currency: string;
  caipChainId: CaipChainId;
  decimals: number;
  delegationContract: string;
  /** In whole tokens, for an approval on Solana. Others stand among the wallet's transactions. */
  amount?: string;
  /** The issuer has been told, and doesn't take it. */
  isRefused?: boolean;
};

/**
 * Screens and services reach the card through these. Those that ask an issuer fail with a `CardProviderError`: its code
 * is `Unknown` where the issuer does not offer the operation, and `InvalidCredentials` where nobody is signed in.
 */
export type CardControllerMethods = {
  /** The issuer that serves a country, or none. It fails while that cannot be found out. */
  resolveProviderIdForCountry(country: string): Promise<CardProviderId | null>;
  /** Makes the issuer of a country the active one. Where none is known, the active one stays. */
  setSelectedCountry(country: string, knownProviderId?: CardProviderId): Promise<void>;
  getCapabilities(): CardCapabilities;
  /** Begins a sign-in. The account is the one that will sign, for an issuer that takes a signature. */
  initiateAuth(request: { country: string; account?: { address: string } }): Promise<CardAuthSession>;
  /** One step of the sign-in under way. A step that fails can be tried again. */
  submitCredentials(credentials: CardCredentials): Promise<CardAuthResult>;
  /** Leaves the sign-in under way: what was typed is forgotten. */
  cancelAuth(): void;
  getValidTokens(): Promise<CardTokenSet | null>;
  validateAndRefreshSession(): Promise<{ isAuthenticated: boolean }>;
  logout(): Promise<void>;

  /** After a change that a fetch under way may have missed: the next one begins anew. */
  invalidateFetch(): void;
  /** Reads the card of the selected account anew, at most once a minute unless forced. It never fails: see the status. */
  fetchCardHomeData(options?: { force?: boolean }): Promise<void>;
  getCardHomeData(address: string): Promise<CardHomeData>;

  /** Fails with `NoCard` for somebody who has none. */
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
  /** What the user expects to spend in a month, in whole dollars. */
  setExpectedSpend(monthlyAmount: string): Promise<void>;
  /** The card spends the chosen asset first. */
  updateAssetPriority(chosen: FundingAsset, assets: readonly FundingAsset[]): Promise<void>;
  approveFunding(approval: FundingApproval): Promise<void>;
  fetchDelegationChallenge(request: DelegationChallengeRequest): Promise<DelegationChallenge>;
  generateCardDelegationSignatureMessage(request: DelegationMessageRequest): string;
  /** Personal details: for one use, and kept nowhere. */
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
  /** For somebody whose country no issuer serves yet. */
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
