import type { AreaRoutes } from './AreaRoutes';

const names = {
  CARD: {
    ROOT: 'CardRoot',
    HOME: 'CardHome',
    AUTHENTICATION: 'CardAuthentication',
    CASHBACK: 'CardCashback',
    CREDIT_REDEEM: 'CardCreditRedeem',
    SPENDING_LIMIT: 'CardSpendingLimit',
    MODALS: {
      ID: 'CardModalsId',
      CONFIRM_MODAL: 'CardConfirmModal',
    },
    ONBOARDING: {
      ROOT: 'CardOnboardingRoot',
      SIGN_UP: 'CardOnboardingSignUp',
      SET_PHONE_NUMBER: 'CardOnboardingSetPhoneNumber',
      CONFIRM_PHONE_NUMBER: 'CardOnboardingConfirmPhoneNumber',
      VERIFY_IDENTITY: 'CardOnboardingVerifyIdentity',
      VERIFYING_VERIFF_KYC: 'CardOnboardingVerifyingVeriffKyc',
      PHYSICAL_ADDRESS: 'CardOnboardingPhysicalAddress',
    },
  },
} as const;

export const cardRouteNames: AreaRoutes<typeof names> = { names };
