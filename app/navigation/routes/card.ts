import type { CardFundingToken, CardProviderId, LinkFlowOrigin } from '@nembra/card-controller';
import type { AreaRoutes } from './AreaRoutes';

const names = {
  CARD: {
    /**
     * The stack of the whole area, with `MODALS.ID` and `HOME`. `HOME` is a stack with the card's screens, one of which
     * has the same name.
     */
    ROOT: 'CardRoot',
    HOME: 'CardHome',
    WELCOME: 'CardWelcome',
    AUTHENTICATION: 'CardAuthentication',
    TRANSACTIONS: 'CardTransactions',
    TRANSACTION_DETAILS: 'CardTransactionDetails',
    CASHBACK: 'CardCashback',
    CREDIT_REDEEM: 'CardCreditRedeem',
    SPENDING_LIMIT: 'CardSpendingLimit',
    /** The spending limit for the second issuer, whose cards spend a single token of one account. */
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
      /** All onboarding steps for the issuer whose cardholders sign in with a blockchain account. */
      IMMERSVE: 'CardOnboardingImmersve',
    },
  },
} as const;

type Params = {
  [names.CARD.AUTHENTICATION]: { showAuthPrompt?: boolean; postAuthRedirect?: LinkFlowOrigin } | undefined;
  /** `cardUserPhase` is the issuer's status of an application. */
  [names.CARD.ONBOARDING.ROOT]: { postAuthRedirect?: LinkFlowOrigin; cardUserPhase?: string } | undefined;
  [names.CARD.ONBOARDING.WAITLIST]: { country: string };
  [names.CARD.ONBOARDING.SET_PHONE_NUMBER]: { countryKey?: string } | undefined;
  [names.CARD.ONBOARDING.CONFIRM_PHONE_NUMBER]: { phoneCountryCode: string; phoneNumber: string };
  [names.CARD.SPENDING_LIMIT]:
    | { flow?: 'enable' | 'onboarding'; token?: { address: string; caipChainId: string; owner: string } }
    | undefined;
  [names.CARD.TRANSACTION_DETAILS]: { id: string; providerId: CardProviderId };
  [names.CARD.ORDER_COMPLETED]: { isUpgrade?: boolean } | undefined;
  /** `onSuccess` runs after the user has entered the correct password. */
  [names.CARD.MODALS.PASSWORD]: { onSuccess: () => Promise<void>; description?: string };
  /** Without `onSelect`, a press sets the token that the card spends first. */
  [names.CARD.MODALS.ASSET_SELECTION]: { onSelect?: (token: CardFundingToken) => void } | undefined;
  [names.CARD.MODALS.DAIMO_PAY]: { orderId: string; paymentId: string; isUpgrade: boolean };
};

export const cardRouteNames: AreaRoutes<typeof names, Params> = { names };
