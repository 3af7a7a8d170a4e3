import type { CardTransaction } from '@nembra/card-controller';
import type { MoneyApiActivity } from '@nembra/money-account-controller';
import type { Hex } from '@nembra/primitives';
import type { AreaRoutes } from './AreaRoutes';

const names = {
  MONEY: {
    /** The money tab: a stack with `HOME`, `ACTIVITY` and `HOW_IT_WORKS`. */
    ROOT: 'MoneyRoot',
    HOME: 'MoneyHome',
    ACTIVITY: 'MoneyActivity',
    HOW_IT_WORKS: 'MoneyHowItWorks',
    POTENTIAL_EARNINGS: 'MoneyPotentialEarnings',
    ONBOARDING: 'MoneyOnboarding',
    SEND_TO: 'MoneySendTo',
    FIRST_TIME_DEPOSIT: 'MoneyFirstTimeDeposit',
    TRANSACTION_DETAILS: 'MoneyTransactionDetails',
    CARD_TRANSACTION_DETAILS: 'MoneyCardTransactionDetails',
    MODALS: {
      ROOT: 'MoneyModals',
      ADD_MONEY_SHEET: 'MoneyAddMoneySheet',
      APY_INFO_SHEET: 'MoneyApyInfoSheet',
      BALANCE_INFO_SHEET: 'MoneyBalanceInfoSheet',
      DEEPLINK_SHEET: 'MoneyDeeplinkSheet',
      EARN_CRYPTO_INFO_SHEET: 'MoneyEarnCryptoInfoSheet',
      EARNINGS_INFO_SHEET: 'MoneyEarningsInfoSheet',
      GEO_BLOCK_SHEET: 'MoneyGeoBlockSheet',
      LINK_CARD_SHEET: 'MoneyLinkCardSheet',
      UNLINK_CARD_SHEET: 'MoneyUnlinkCardSheet',
      MORE_SHEET: 'MoneyMoreSheet',
      TRANSFER_SHEET: 'MoneyTransferSheet',
    },
  },
  WALLET: {
    CASH_TOKENS_FULL_VIEW: 'WalletCashTokensFullView',
  },
} as const;

type Params = {
  /** `postOnboardingRedirect` is the step after the introduction; the type "deposit" starts a deposit. */
  [names.MONEY.ONBOARDING]:
    | { postOnboardingRedirect?: { type: string; preferredPaymentToken?: { address: Hex; chainId: Hex } } }
    | undefined;
  [names.MONEY.TRANSACTION_DETAILS]: { transactionId: string };
  /** Either an activity from the back end with the issuer's details, or a declined purchase. */
  [names.MONEY.CARD_TRANSACTION_DETAILS]:
    | { activity?: MoneyApiActivity; enrichment?: CardTransaction; cardTransaction?: CardTransaction }
    | undefined;
  [names.MONEY.MODALS.EARN_CRYPTO_INFO_SHEET]: { variant?: string } | undefined;
  [names.MONEY.MODALS.EARNINGS_INFO_SHEET]: { about: 'month' | 'lifetime' | 'estimate' };
  [names.MONEY.MODALS.LINK_CARD_SHEET]: { entrypoint?: string } | undefined;
};

export const moneyRouteNames: AreaRoutes<typeof names, Params> = { names };
