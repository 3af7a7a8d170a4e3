import type { AreaRoutes } from './AreaRoutes';

const names = {
  SECURITY_TRUST: 'SecurityTrust',
  MODAL: {
    MOVING_AVERAGE_PICKER: 'ModalMovingAveragePicker',
    SECURITY_BADGE_BOTTOM_SHEET: 'ModalSecurityBadgeBottomSheet',
  },
  WALLET: {
    TOKENS_FULL_VIEW: 'WalletTokensFullView',
    WATCHLIST_FULL_VIEW: 'WalletWatchlistFullView',
    WATCHLIST_SEARCH: 'WalletWatchlistSearch',
  },
} as const;

const literals = ['AddAsset', 'Asset', 'AssetHideConfirmation', 'AssetStackFlow', 'ConfirmAddAsset'] as const;

type Params = {
  AssetHideConfirmation: { onConfirm: () => void };
};

export const tokensRouteNames: AreaRoutes<typeof names, Params, typeof literals> = { names, literals };
