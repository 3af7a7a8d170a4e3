import type { CardUser } from './baanx/account';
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
  CardPicture,
  CardPictureOptions,
  CardProviderId,
  CardRewardWallet,
  CardTokenSet,
  CardTokenVerdict,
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

/**
 * The interface that each card issuer implements. It stores no user data: the caller passes the token set with every
 * call. Failures are a `CardProviderError`, or a `CardApiError` with the status. Operations that some issuers lack are
 * optional.
 */
export type CardProvider = {
  readonly id: CardProviderId;
  readonly capabilities: CardCapabilities;

  /** `account` is the account that will sign, if the issuer uses signatures. */
  initiateAuth(country: string, account?: { address: string }): Promise<CardAuthSession>;
  submitCredentials(session: CardAuthSession, credentials: CardCredentials): Promise<CardAuthResult>;
  refreshTokens(tokens: CardTokenSet): Promise<CardTokenSet>;
  validateTokens(tokens: CardTokenSet): CardTokenVerdict;
  logout(tokens: CardTokenSet): Promise<void>;
  /** Throws instead of returning incomplete data: the controller then keeps what it has. */
  getCardHomeData(address: string, tokens: CardTokenSet): Promise<CardHomeData>;
  getCardDetails(tokens: CardTokenSet): Promise<CardDetails>;
  freezeCard(cardId: string, tokens: CardTokenSet): Promise<void>;
  unfreezeCard(cardId: string, tokens: CardTokenSet): Promise<void>;

  /** Whether residents of a country can apply, for an issuer that reports this itself. */
  servesCountry?(country: string): Promise<boolean>;
  /** The assets that a card may spend, read from public chain data. It never throws. */
  getOnChainAssets?(address: string): Promise<CardHomeData>;
  getCardDetailsView?(tokens: CardTokenSet, options: CardPictureOptions): Promise<CardPicture>;
  getCardPinView?(tokens: CardTokenSet, options: CardPictureOptions): Promise<CardPicture>;
  setCardPin?(cardId: string, pin: string, tokens: CardTokenSet): Promise<void>;
  getCardSensitiveDetails?(tokens: CardTokenSet): Promise<unknown>;
  createFundingSource?(tokens: CardTokenSet): Promise<CardFundingSource>;
  getFundingSources?(tokens: CardTokenSet): Promise<CardFundingSource[]>;
  getSpendingPrerequisites?(
    fundingSourceId: string,
    options: SpendingPrerequisiteOptions,
    tokens: CardTokenSet,
  ): Promise<unknown>;
  createCard?(request: CreateCardRequest, tokens: CardTokenSet): Promise<CardDetails>;
  patchContactDetails?(details: CardContactDetails, tokens: CardTokenSet): Promise<void>;
  setExpectedSpend?(monthlyAmount: string, tokens: CardTokenSet): Promise<void>;
  updateAssetPriority?(chosen: FundingAsset, assets: readonly FundingAsset[], tokens: CardTokenSet): Promise<void>;
  approveFunding?(approval: FundingApproval, tokens: CardTokenSet): Promise<void>;
  fetchDelegationChallenge?(request: DelegationChallengeRequest, tokens: CardTokenSet): Promise<DelegationChallenge>;
  generateCardDelegationSignatureMessage?(request: DelegationMessageRequest): string;
  /** The cardholder's personal data as the issuer has it. */
  getUser?(tokens: CardTokenSet): Promise<CardUser>;
  createGoogleWalletProvisioningRequest?(tokens: CardTokenSet): Promise<GoogleWalletProvisioning>;
  createApplePayProvisioningRequest?(
    request: Record<string, unknown>,
    tokens: CardTokenSet,
  ): Promise<ApplePayProvisioning>;
  getCashbackWallet?(tokens: CardTokenSet): Promise<CardRewardWallet>;
  getCashbackWithdrawEstimation?(tokens: CardTokenSet): Promise<CardWithdrawEstimation>;
  withdrawCashback?(request: CardWithdrawRequest, tokens: CardTokenSet): Promise<CardWithdrawal>;
  getCreditWallet?(tokens: CardTokenSet): Promise<CardCreditWallet>;
  getCreditWithdrawEstimation?(tokens: CardTokenSet): Promise<CardWithdrawEstimation>;
  withdrawCredit?(request: CardWithdrawRequest, tokens: CardTokenSet): Promise<CardWithdrawal>;
  listTransactions?(query: CardTransactionQuery, tokens: CardTokenSet): Promise<CardTransactionPage>;
  getTransaction?(id: string, tokens: CardTokenSet): Promise<CardTransaction>;
};
