import type { AreaRoutes } from './AreaRoutes';

const names = {
  DEPOSIT: {
    ORDER_DETAILS: 'DepositOrderDetails',
  },
  MODAL: {
    FUND_ACTION_MENU: 'ModalFundActionMenu',
  },
  RAMP: {
    BUY: 'RampBuy',
    SELL: 'RampSell',
    ID: 'RampId',
    GET_STARTED: 'RampGetStarted',
    BUILD_QUOTE: 'RampBuildQuote',
    CHECKOUT: 'RampCheckout',
    AMOUNT_INPUT: 'RampAmountInput',
    ENTER_ADDRESS: 'RampEnterAddress',
    TOKEN_SELECTION: 'RampTokenSelection',
    TOKEN_SELECTION_ROOT: 'RampTokenSelectionRoot',
    HEADLESS_HOST: 'RampHeadlessHost',
    ORDER_DETAILS: 'RampOrderDetails',
    RAMPS_ORDER_DETAILS: 'RampsOrderDetails',
    BANK_DETAILS_STANDALONE: 'RampBankDetailsStandalone',
    SEND_TRANSACTION: 'RampSendTransaction',
    MODALS: {
      ID: 'RampModalsId',
      PROVIDER_SELECTION: 'RampProviderSelectionModal',
    },
  },
  SHEET: {
    UNSUPPORTED_REGION_MODAL: 'SheetUnsupportedRegionModal',
  },
} as const;

export const rampsRouteNames: AreaRoutes<typeof names> = { names };
