import type { CaipChainId } from '@nembra/primitives';

/**
 * The companies that issue cards. The values are stored on phones and used in URLs of the card's back end: never change
 * one.
 */
export const CardProviderIds = { Baanx: 'baanx', Immersve: 'immersve' } as const;
export type CardProviderId = (typeof CardProviderIds)[keyof typeof CardProviderIds];

/** The issuer keeps accounts of US residents in a separate region. */
export type CardLocation = 'us' | 'international';

export type CardOnboarding =
  { type: 'steps'; steps: readonly CardOnboardingStepType[]; kycProvider: 'veriff' } | { type: 'webview'; url: string };

export type CardOnboardingStepType =
  | 'email_verification'
  | 'phone_verification'
  | 'identity_verification'
  | 'personal_details'
  | 'physical_address'
  | 'consent';

/** The features that an issuer supports. Screens hide the others. */
export type CardCapabilities = {
  authMethod: 'email_password' | 'siwe';
  supportsOTP: boolean;
  supportsFundingApproval: boolean;
  supportsFundingLimits: boolean;
  fundingChains: readonly CaipChainId[];
  supportsFreeze: boolean;
  supportsPushProvisioning: boolean;
  onboarding: CardOnboarding;
  supportsPinView: boolean;
  supportsPinSet: boolean;
  supportsCashback: boolean;
  supportsCredit: boolean;
  /** The card's number comes as data instead of a picture. */
  supportsSensitiveDetailsView: boolean;
  supportsTravel: boolean;
  supportsTransactionHistory: boolean;
  supportsMoneyAccountLinking: boolean;
};

export type CardAuthStep =
  | { type: 'email_password' }
  | { type: 'otp'; destination: string }
  /** The exact text that the account has to sign. */
  | { type: 'siwe'; message: string };

/** A sign-in in progress. It is kept in memory only. */
export type CardAuthSession = {
  id: string;
  currentStep: CardAuthStep;
  /** Data of the issuer; the same object in all steps. */
  _metadata: Record<string, unknown>;
};

export type CardCredentials =
  { type: 'email_password'; email: string; password: string; otpCode?: string } | { type: 'siwe'; signature: string };

export type CardAuthResult = {
  done: boolean;
  tokenSet?: CardTokenSet;
  nextStep?: CardAuthStep;
  /** The issuer knows the user, but the application is not finished. */
  onboardingRequired?: { sessionId: string; phase: string };
};

/** The tokens of a card account. Keep them in secure storage, and never log or mirror them. */
export type CardTokenSet = {
  accessToken: string;
  refreshToken?: string;
  /** In milliseconds since the epoch; 0 if unknown. */
  accessTokenExpiresAt: number;
  refreshTokenExpiresAt?: number;
  location: CardLocation;
  providerUserId?: string;
  cardholderAccountId?: string;
  /** The account that signed in. */
  accountAddress?: string;
  keyringId?: string;
};

/** `expired`: the tokens can no longer be used or renewed. */
export type CardTokenVerdict = 'valid' | 'needs_refresh' | 'expired';

export const FundingAssetStatus = { Active: 'active', Limited: 'limited', Inactive: 'inactive' } as const;
export type FundingAssetStatus = (typeof FundingAssetStatus)[keyof typeof FundingAssetStatus];

/** A token that the card spends, or could spend. Amounts are decimal strings in whole tokens. */
export type FundingAsset = {
  symbol: string;
  name: string;
  address: string;
  /** The address that the tokens are spent from. */
  walletAddress: string;
  /** Required for an approval. */
  decimals?: number;
  chainId: CaipChainId;
  /** The lower of balance and allowance; empty if it could not be read. */
  spendableBalance: string;
  /** What the issuer may still take. */
  spendingCap: string;
  /** The place in the spending order, starting with 1; 0 means none, and comes last. */
  priority: number;
  status: FundingAssetStatus;
  /** The token to approve instead on the issuer's test system. */
  stagingTokenAddress?: string;
  externalId?: number;
  /** The last approved amount. */
  originalSpendingCap?: string;
  /** The spender that the approval names. */
  delegationContract?: string;
  assumeUsdParity?: boolean;
};

export const CardStatus = { ACTIVE: 'ACTIVE', FROZEN: 'FROZEN', BLOCKED: 'BLOCKED', PENDING: 'PENDING' } as const;
export type CardStatus = (typeof CardStatus)[keyof typeof CardStatus];

export const CardType = { VIRTUAL: 'VIRTUAL', PHYSICAL: 'PHYSICAL', METAL: 'METAL' } as const;
export type CardType = (typeof CardType)[keyof typeof CardType];

export type CardDetails = {
  id: string;
  status: CardStatus;
  type: CardType;
  lastFour: string;
  holderName: string;
  isFreezable: boolean;
  regionCode?: string;
  hasPin?: boolean;
};

export type CardShippingAddress = {
  line1: string;
  line2?: string;
  city: string;
  state?: string;
  postalCode: string;
  country: string;
};

export type CardAccountStatus = {
  /** The issuer's own status, such as PENDING, UNVERIFIED or VERIFIED. */
  verificationStatus: string | null;
  provisioningEligible: boolean;
  /** Not stored: name and address are absent after a start until the issuer has answered. */
  holderName?: string | null;
  shippingAddress?: CardShippingAddress | null;
  countryOfResidence: string | null;
  usState: string | null;
  createdAt: string | null;
};

export type CardAlert = {
  type: 'kyc_pending' | 'card_provisioning' | 'close_to_spending_limit';
  dismissable: boolean;
  action?: { type: 'navigate'; route: 'SpendingLimit' };
};

export type CardAction = { type: 'add_funds'; enabled: true } | { type: 'enable_card' };

export type CardDelegationToken = { address: string; symbol: string; decimals: number };

/** The contracts that the issuer wants approved, by network. */
export type CardDelegationSettings = {
  networks: {
    network: string;
    chainId: string;
    delegationContract: string;
    environment?: string;
    tokens: Record<string, CardDelegationToken>;
  }[];
};

export type CardHomeData = {
  primaryFundingAsset: FundingAsset | null;
  fundingAssets: FundingAsset[];
  availableFundingAssets: FundingAsset[];
  card: CardDetails | null;
  account: CardAccountStatus | null;
  alerts: CardAlert[];
  actions: CardAction[];
  delegationSettings: CardDelegationSettings | null;
};

export const emptyCardHomeData = (): CardHomeData => ({
  primaryFundingAsset: null,
  fundingAssets: [],
  availableFundingAssets: [],
  card: null,
  account: null,
  alerts: [],
  actions: [],
  delegationSettings: null,
});

export type CardFundingSource = {
  id: string;
  network: string;
  balance: string;
  balanceCurrency: string;
  fundingChannelId?: string;
};

export type DelegationChallengeRequest = { network: string; address: string; faucet?: boolean };
export type DelegationChallenge = { delegationToken: string; nonce: string; expiresAt?: string | number };
export type DelegationMessageRequest = {
  network: string;
  address: string;
  nonce: string;
  caipChainId?: CaipChainId;
};

/** Reports an on-chain approval to the issuer, with a proof that the user owns the address. */
export type FundingApproval = {
  address: string;
  network: string;
  currency: string;
  amount: string;
  txHash: string;
  sigHash: string;
  sigMessage: string;
  /** The token that came with the challenge. */
  token: string;
};

export type GoogleWalletProvisioning = { opaquePaymentCard: string };
export type ApplePayProvisioning = { encryptedPassData: string; activationData: string; ephemeralPublicKey: string };

export const CardTransactionStatus = {
  Pending: 'pending',
  Completed: 'completed',
  Failed: 'failed',
  Reversed: 'reversed',
} as const;
export type CardTransactionStatus = (typeof CardTransactionStatus)[keyof typeof CardTransactionStatus];

export const CardTransactionType = { Purchase: 'purchase', Withdrawal: 'withdrawal', Refund: 'refund' } as const;
export type CardTransactionType = (typeof CardTransactionType)[keyof typeof CardTransactionType];

export const CardMerchantCategory = {
  Subscriptions: 'subscriptions',
  Food: 'food',
  Travel: 'travel',
  Entertainment: 'entertainment',
  Health: 'health',
  Atm: 'atm',
  Utilities: 'utilities',
  Misc: 'misc',
} as const;
export type CardMerchantCategory = (typeof CardMerchantCategory)[keyof typeof CardMerchantCategory];

/** `value` is a decimal string in whole units of the currency. */
export type CardAmount = { value: string; currency: string };

export type CardTransaction = {
  id: string;
  providerId: CardProviderId;
  timestamp: number;
  processedAt?: number;
  status: CardTransactionStatus;
  type: CardTransactionType;
  isDebit: boolean;
  billingAmount: CardAmount;
  /** The merchant's price, if it was in another currency. */
  originalAmount?: CardAmount;
  feeAmount?: CardAmount;
  conversionRate?: string;
  merchant?: {
    name: string;
    city: string;
    countryCode?: string;
    id?: string;
    mcc?: string;
    category?: CardMerchantCategory;
  };
  description: string;
  reference: string;
  cardLastFour: string;
  declineReason?: { code: string } | { message: string };
  fundingSources: {
    txHash: string;
    walletAddress: string;
    network: string;
    chainId?: CaipChainId;
    amount: string;
    currency: string;
    fees?: string;
    swapFee?: string;
  }[];
};

export type CardTransactionQuery = { limit?: number; cursor?: string; fromDate?: number; toDate?: number };
export type CardTransactionPage = { items: CardTransaction[]; nextCursor?: string };

/** A picture drawn by the issuer. Its URL alone gives access to it, so keep it secret. */
export type CardPicture = { url: string };
export type CardPictureOptions = { customCss: { backgroundColor: string; textColor: string } };

/** Money that the issuer owes the user. `balance` is a decimal string. */
export type CardRewardWallet = { id: string; balance: string; currency: string; isWithdrawable: boolean };
/** Credit from refunds may have to be withdrawn in another way than the rest. */
export type CardCreditWallet = CardRewardWallet & { moneyAccountAmount?: string; refundAmount?: string };
export type CardWithdrawEstimation = {
  /** The withdrawal fee, in the wallet's currency. */
  fee: string;
  minimumAmount?: string;
  /** The network that the withdrawal is sent on. */
  network?: string;
};
export type CardWithdrawRequest = { amount: string };
/** The hash is set once the issuer has sent the tokens. */
export type CardWithdrawal = { id: string; txHash?: string };

export type CreateCardRequest = { fundingSourceId: string };
export type CardContactDetails = { email?: string; phone?: string };
export type SpendingPrerequisiteOptions = { kycRedirectUrl: string; kycRegion: string };
