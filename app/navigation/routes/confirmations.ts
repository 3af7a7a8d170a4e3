import type { AreaRoutes } from './AreaRoutes';

const names = {
  CONFIRMATION_PAY_WITH_BOTTOM_SHEET: 'ConfirmationPayWithBottomSheet',
  CONFIRMATION_REQUEST_MODAL: 'ConfirmationRequestModal',
  CONFIRMATION_SWITCH_ACCOUNT_TYPE: 'ConfirmationSwitchAccountType',
  FULL_SCREEN_CONFIRMATIONS: {
    REDESIGNED_CONFIRMATIONS: 'FullScreenConfirmationsRedesignedConfirmations',
    NO_HEADER: 'FullScreenConfirmationsNoHeader',
  },
} as const;

type Params = {
  /** `popCount` is the number of screens that close after the selection of a token, including the sheet. */
  [names.CONFIRMATION_PAY_WITH_BOTTOM_SHEET]: { popCount?: number; transactionId?: string } | undefined;
  [names.CONFIRMATION_SWITCH_ACCOUNT_TYPE]: { address: string };
};

export const confirmationsRouteNames: AreaRoutes<typeof names, Params> = { names };
