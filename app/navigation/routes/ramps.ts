import type { AreaRoutes } from './AreaRoutes';

const names = {
  DEPOSIT: {
    ORDER_DETAILS: 'DepositOrderDetails',
  },
  MODAL: {
    FUND_ACTION_MENU: 'ModalFundActionMenu',
  },
  RAMP: {
    /** The aggregator's flows: each a stack with `ID` in it, which holds the screens. */
    BUY: 'RampBuy',
    SELL: 'RampSell',
    ID: 'RampId',
    GET_STARTED: 'RampGetStarted',
    /** The amount, of a flow that starts anew. */
    BUILD_QUOTE: 'RampBuildQuote',
    CHECKOUT: 'RampCheckout',
    /** The unified purchase: a stack with `TOKEN_SELECTION_ROOT`, which holds its screens, and `MODALS.ID`. */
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
    /** Orders, over any screen. */
    ORDERS_LIST: 'RampOrdersList',
    ORDER_DETAILS: 'RampOrderDetails',
    RAMPS_ORDER_DETAILS: 'RampsOrderDetails',
    BANK_DETAILS_STANDALONE: 'RampBankDetailsStandalone',
    SEND_TRANSACTION: 'RampSendTransaction',
    SETTINGS: 'RampSettings',
    ACTIVATION_KEY_FORM: 'RampActivationKeyForm',
    HEADLESS_PLAYGROUND: 'RampHeadlessPlayground',
    MODALS: {
      ID: 'RampModalsId',
      PROVIDER_SELECTION: 'RampProviderSelectionModal',
      PAYMENT_SELECTION: 'RampPaymentSelectionModal',
      TOKEN_NOT_AVAILABLE: 'RampTokenNotAvailableModal',
      SETTINGS: 'RampSettingsModal',
      ERROR_DETAILS: 'RampErrorDetailsModal',
      PHONE_COUNTRY_SELECTOR: 'RampPhoneCountrySelectorModal',
      SSN_INFO: 'RampSsnInfoModal',
      STATE_SELECTOR: 'RampStateSelectorModal',
      UNSUPPORTED_STATE: 'RampUnsupportedStateModal',
    },
  },
  SHEET: {
    ELIGIBILITY_FAILED_MODAL: 'SheetEligibilityFailedModal',
    RAMPS_SERVICE_DISRUPTION_MODAL: 'SheetRampsServiceDisruptionModal',
    SUPPORT_CONSENT: 'SheetSupportConsent',
    UNSUPPORTED_REGION_MODAL: 'SheetUnsupportedRegionModal',
  },
} as const;

/** Of the screens in which a purchase from the native provider goes on. */
type SignInParams = { amount: string; currency: string; assetId: string; headlessSessionId?: string };

type Params = {
  [names.RAMP.AMOUNT_INPUT]: { assetId?: string; amount?: number | string } | undefined;
  [names.RAMP.BUILD_QUOTE]: { assetId?: string; amount?: number | string; currency?: string } | undefined;
  [names.RAMP.HEADLESS_HOST]: { headlessSessionId: string };
  [names.RAMP.VERIFY_IDENTITY]: SignInParams;
  [names.RAMP.ENTER_EMAIL]: SignInParams;
  /** An order, or the return from a provider behind which it is found. */
  [names.RAMP.RAMPS_ORDER_DETAILS]: (
    | { orderId?: string }
    | { callbackUrl: string; providerCode: string; walletAddress: string }
  ) & { showCloseButton?: boolean; cryptocurrency?: string };
  [names.RAMP.ORDER_DETAILS]: { orderId: string };
  [names.DEPOSIT.ORDER_DETAILS]: { orderId: string };
  [names.RAMP.BANK_DETAILS_STANDALONE]: { orderId: string };
  [names.RAMP.SEND_TRANSACTION]: { orderId: string };
  [names.RAMP.MODALS.PROVIDER_SELECTION]: { amount?: number; assetId?: string; skipQuotes?: boolean } | undefined;
  [names.RAMP.MODALS.ERROR_DETAILS]: { errorMessage: string; providerName?: string; providerSupportUrl?: string };
};

export const rampsRouteNames: AreaRoutes<typeof names, Params> = { names };
