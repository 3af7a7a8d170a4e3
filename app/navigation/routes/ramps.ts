import type { AreaRoutes } from './AreaRoutes';

const names = {
  DEPOSIT: {
    ORDER_DETAILS: 'DepositOrderDetails',
  },
  MODAL: {
    FUND_ACTION_MENU: 'ModalFundActionMenu',
  },
  RAMP: {
    /** The aggregator's flows. Each is a stack that contains `ID`, the stack with the screens. */
    BUY: 'RampBuy',
    SELL: 'RampSell',
    ID: 'RampId',
    GET_STARTED: 'RampGetStarted',
    /** The amount screen at the start of a flow. */
    BUILD_QUOTE: 'RampBuildQuote',
    CHECKOUT: 'RampCheckout',
    /** The unified purchase: a stack with `TOKEN_SELECTION_ROOT`, the stack with its screens, and `MODALS.ID`. */
    TOKEN_SELECTION: 'RampTokenSelection',
    TOKEN_SELECTION_ROOT: 'RampTokenSelectionRoot',
    TOKEN_LIST: 'RampTokenList',
    AMOUNT_INPUT: 'RampAmountInput',
    REGION_SELECTOR: 'RampRegionSelector',
    HEADLESS_HOST: 'RampHeadlessHost',
    VERIFY_IDENTITY: 'RampVerifyIdentity',
    ENTER_EMAIL: 'RampEnterEmail',
    OTP_CODE: 'RampOtpCode',
    BASIC_INFO: 'RampBasicInfo',
    ENTER_ADDRESS: 'RampEnterAddress',
    ADDITIONAL_VERIFICATION: 'RampAdditionalVerification',
    KYC_WEB_VIEW: 'RampKycWebView',
    KYC_PROCESSING: 'RampKycProcessing',
    BANK_DETAILS: 'RampBankDetails',
    ORDER_PROCESSING: 'RampOrderProcessing',
    /** Orders, which can open above any screen. */
    ORDERS_LIST: 'RampOrdersList',
    ORDER_DETAILS: 'RampOrderDetails',
    RAMPS_ORDER_DETAILS: 'RampsOrderDetails',
    SEND_TRANSACTION: 'RampSendTransaction',
    SETTINGS: 'RampSettings',
    HEADLESS_PLAYGROUND: 'RampHeadlessPlayground',
    MODALS: {
      ID: 'RampModalsId',
      PROVIDER_SELECTION: 'RampProviderSelectionModal',
      PAYMENT_SELECTION: 'RampPaymentSelectionModal',
      TOKEN_NOT_AVAILABLE: 'RampTokenNotAvailableModal',
      SETTINGS: 'RampSettingsModal',
      ERROR_DETAILS: 'RampErrorDetailsModal',
    },
  },
  SHEET: {
    ELIGIBILITY_FAILED_MODAL: 'SheetEligibilityFailedModal',
    RAMPS_SERVICE_DISRUPTION_MODAL: 'SheetRampsServiceDisruptionModal',
    SUPPORT_CONSENT: 'SheetSupportConsent',
    UNSUPPORTED_REGION_MODAL: 'SheetUnsupportedRegionModal',
  },
} as const;

/** A purchase from the native provider, passed from screen to screen. It contains no personal data. */
type NativePurchase = {
  amount: string;
  currency: string;
  /** A CAIP-19 id. */
  assetId: string;
  chainId: string;
  paymentMethodId: string;
  /** The recipient: the account that was shown with the amount. */
  walletAddress: string;
  headlessSessionId?: string;
};
/** If the user had to sign in again to see an order, the screen returns to that order. */
type SignInParams = NativePurchase | { orderId: string; headlessSessionId?: string };
type QuotedPurchase = { purchase: NativePurchase; quoteId: string };

type Params = {
  [names.RAMP.TOKEN_LIST]: { assetId?: string; amount?: number | string; origin?: string } | undefined;
  [names.RAMP.AMOUNT_INPUT]: { assetId?: string; amount?: number | string; origin?: string } | undefined;
  [names.RAMP.BUILD_QUOTE]: { assetId?: string; amount?: number | string; currency?: string } | undefined;
  [names.RAMP.HEADLESS_HOST]: { headlessSessionId: string };
  [names.RAMP.VERIFY_IDENTITY]: NativePurchase;
  [names.RAMP.ENTER_EMAIL]: SignInParams;
  [names.RAMP.OTP_CODE]: SignInParams;
  [names.RAMP.BASIC_INFO]: QuotedPurchase;
  [names.RAMP.ENTER_ADDRESS]: QuotedPurchase;
  [names.RAMP.ADDITIONAL_VERIFICATION]: QuotedPurchase;
  [names.RAMP.KYC_WEB_VIEW]: QuotedPurchase & { url: string };
  [names.RAMP.KYC_PROCESSING]: QuotedPurchase;
  [names.RAMP.BANK_DETAILS]: { orderId: string; headlessSessionId?: string };
  [names.RAMP.ORDER_PROCESSING]: { orderId: string };
  /** An order's id, or the provider's redirect by which the order can be found. */
  [names.RAMP.RAMPS_ORDER_DETAILS]: (
    | { orderId?: string }
    | { callbackUrl: string; providerCode: string; walletAddress: string }
  ) & { showCloseButton?: boolean; cryptocurrency?: string };
  [names.RAMP.ORDER_DETAILS]: { orderId: string };
  [names.DEPOSIT.ORDER_DETAILS]: { orderId: string };
  [names.RAMP.SEND_TRANSACTION]: { orderId: string };
  [names.RAMP.MODALS.PAYMENT_SELECTION]: { amount?: number };
  [names.RAMP.MODALS.TOKEN_NOT_AVAILABLE]: { assetId: string; origin?: string };
  [names.RAMP.MODALS.PROVIDER_SELECTION]: { amount?: number; assetId?: string; skipQuotes?: boolean } | undefined;
  [names.RAMP.MODALS.ERROR_DETAILS]: { errorMessage: string; providerName?: string; providerSupportUrl?: string };
};

export const rampsRouteNames: AreaRoutes<typeof names, Params> = { names };
