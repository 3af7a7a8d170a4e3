/** The placements where the marketing service can show banners. */
export const BRAZE_BANNER_WALLET_HOME_PLACEMENT_ID = 'mobile-wallet-home';
export const ALL_BRAZE_BANNER_PLACEMENT_IDS: readonly string[] = [BRAZE_BANNER_WALLET_HOME_PLACEMENT_ID];
