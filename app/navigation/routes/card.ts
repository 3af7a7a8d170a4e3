import type { CardFundingToken, CardProviderId, LinkFlowOrigin } from '@nembra/card-controller';
import type { AreaRoutes } from './AreaRoutes';

const names = {
  CARD: {
    /** The whole area: a stack with `HOME`, which holds the screens and has one of that name itself, and `MODALS.ID`. */
    ROOT: 'CardRoot',
    HOME: 'CardHome',
    WELCOME: 'CardWelcome',
    AUTHENTICATION: 'CardAuthentication',
    TRANSACTIONS: 'CardTransactions',
    TRANSACTION_DETAILS: 'CardTransactionDetails',
    CASHBACK: 'CardCashback',
    CREDIT_REDEEM: 'CardCreditRedeem',
    SPENDING_LIMIT: 'CardSpendingLimit',
    /** The same for the second issuer, whose cards spend one token of one account. */
    ACCOUNT_LIMIT: 'CardAccountLimit',
    CHOOSE_YOUR_CARD: 'CardChooseYourCard',
    REVIEW_ORDER: 'CardReviewOrder',
    ORDER_COMPLETED: 'CardOrderCompleted',
    SET_PIN: 'CardSetPin',
    CONFIRM_PIN: 'CardConfirmPin',
    MODALS: {
      ID: 'CardModalsId',
      CONFIRM_MODAL: 'CardConfirmModal',
      REGION_SELECTOR: 'CardRegionSelectorModal',
      PASSWORD: 'CardPasswordModal',
      VIEW_PIN: 'CardViewPinModal',
      ADD_FUNDS: 'CardAddFundsModal',
      LEGAL: 'CardLegalModal',
      ASSET_SELECTION: 'CardAssetSelectionModal',
      DAIMO_PAY: 'CardDaimoPayModal',
      RECURRING_FEE: 'CardRecurringFeeModal',
      CREDIT_BALANCE: 'CardCreditBalanceModal',
      CREDIT_REFUND: 'CardCreditRefundModal',
    },
    ONBOARDING: {
      ROOT: 'CardOnboardingRoot',
      RESUME: 'CardOnboardingResume',
      SIGN_UP: 'CardOnboardingSignUp',
      WAITLIST: 'CardOnboardingWaitlist',
      CONFIRM_EMAIL: 'CardOnboardingConfirmEmail',
      SET_PHONE_NUMBER: 'CardOnboardingSetPhoneNumber',
      CONFIRM_PHONE_NUMBER: 'CardOnboardingConfirmPhoneNumber',
      VERIFY_IDENTITY: 'CardOnboardingVerifyIdentity',
      VERIFYING_VERIFF_KYC: 'CardOnboardingVerifyingVeriffKyc',
      KYC_FAILED: 'CardOnboardingKycFailed',
      PERSONAL_DETAILS: 'CardOnboardingPersonalDetails',
      PHYSICAL_ADDRESS: 'CardOnboardingPhysicalAddress',
      CONSENT: 'CardOnboardingConsent',
      COMPLETE: 'CardOnboardingComplete',
      /** All steps with the issuer that knows its cardholders by an account. */
      IMMERSVE: 'CardOnboardingImmersve',
    },
  },
} as const;

type Params = {
  [names.CARD.AUTHENTICATION]: { showAuthPrompt?: boolean; postAuthRedirect?: LinkFlowOrigin } | undefined;
  /** The phase is the issuer's word for how far an application has come. */
  [names.CARD.ONBOARDING.ROOT]: { postAuthRedirect?: LinkFlowOrigin; cardUserPhase?: string } | undefined;
  [names.CARD.ONBOARDING.WAITLIST]: { country: string };
  [names.CARD.ONBOARDING.SET_PHONE_NUMBER]: { countryKey?: string } | undefined;
  [names.CARD.ONBOARDING.CONFIRM_PHONE_NUMBER]: { phoneCountryCode: string; phoneNumber: string };
  [names.CARD.SPENDING_LIMIT]:
    | { flow?: 'enable' | 'onboarding'; token?: { address: string; caipChainId: string; owner: string } }
    | undefined;
  [names.CARD.TRANSACTION_DETAILS]: { id: string; providerId: CardProviderId };
  [names.CARD.ORDER_COMPLETED]: { isUpgrade?: boolean } | undefined;
  /** What is to be done once the user has proven to be the wallet's owner. */
  [names.CARD.MODALS.PASSWORD]: { onSuccess: () => Promise<void>; description?: string };
  /** Without `onSelect` a press changes what the card spends first. */
  [names.CARD.MODALS.ASSET_SELECTION]: { onSelect?: (token: CardFundingToken) => void } | undefined;
  [names.CARD.MODALS.DAIMO_PAY]: { orderId: string; paymentId: string; isUpgrade: boolean };
};

export const cardRouteNames: AreaRoutes<typeof names, Params> = { names };
