import type { AreaRoutes } from './AreaRoutes';

const names = {
  MONEY: {
    ROOT: 'MoneyRoot',
    HOME: 'MoneyHome',
    ACTIVITY: 'MoneyActivity',
    HOW_IT_WORKS: 'MoneyHowItWorks',
    ONBOARDING: 'MoneyOnboarding',
    FIRST_TIME_DEPOSIT: 'MoneyFirstTimeDeposit',
    TRANSACTION_DETAILS: 'MoneyTransactionDetails',
    CARD_TRANSACTION_DETAILS: 'MoneyCardTransactionDetails',
    MODALS: {
      ROOT: 'MoneyModals',
      EARN_CRYPTO_INFO_SHEET: 'MoneyEarnCryptoInfoSheet',
    },
  },
  WALLET: {
    CASH_TOKENS_FULL_VIEW: 'WalletCashTokensFullView',
  },
} as const;

export const moneyRouteNames: AreaRoutes<typeof names> = { names };
