import type { AreaRoutes } from './AreaRoutes';
import type { NestedTarget } from './index';

const names = {
  HOME_TABS: 'HomeTabs',
  LOCK_SCREEN: 'LockScreen',
  MAIN_FLOW: 'MainFlow',
  WALLET_VIEW: 'WalletView',
  MODAL: {
    ROOT_MODAL_FLOW: 'RootModalFlow',
    DEEP_LINK_MODAL: 'ModalDeepLinkModal',
    EXPERIENCE_ENHANCER: 'ModalExperienceEnhancer',
    MODAL_CONFIRMATION: 'ModalConfirmation',
    MODAL_MANDATORY: 'ModalMandatory',
    PNA25_NOTICE_BOTTOM_SHEET: 'ModalPna25NoticeBottomSheet',
  },
  SHEET: {
    SUCCESS_ERROR_SHEET: 'SheetSuccessErrorSheet',
    TOOLTIP_MODAL: 'SheetTooltipModal',
  },
  WALLET: {
    HOME: 'WalletHome',
    TAB_STACK_FLOW: 'WalletTabStackFlow',
  },
  WEBVIEW: {
    MAIN: 'Webview',
    SIMPLE: 'SimpleWebview',
  },
} as const;

const literals = [
  'Home',
  'OfflineMode',
  'OfflineModeView',
  'OTAUpdatesModal',
  'ReviewModal',
  'UpdateNeeded',
  ' ',
] as const;

type Params = {
  [names.HOME_TABS]: NestedTarget | undefined;
  [names.LOCK_SCREEN]: undefined;
  [names.WALLET_VIEW]: { openNetworkSelector?: boolean } | undefined;
  [names.MODAL.ROOT_MODAL_FLOW]: NestedTarget;
  [names.WEBVIEW.SIMPLE]: { url: string; title?: string };
  OfflineModeView: { autoDismissOnReconnect?: boolean } | undefined;
  OfflineMode: { autoDismissOnReconnect?: boolean } | undefined;
};

export const shellRouteNames: AreaRoutes<typeof names, Params, typeof literals> = { names, literals };
