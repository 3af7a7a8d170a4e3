/*
 * Maps route names to the rating page and the warning sheet.
 */
import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { SecurityBadgeBottomSheet } from './SecurityBadgeBottomSheet';
import { SecurityTrustScreen } from './SecurityTrustScreen';

/** Screens for the stack of a token's page. */
export const TOKEN_SECURITY_SCREENS: ScreenTable = {
  [RouteNames.SECURITY_TRUST]: { getComponent: () => SecurityTrustScreen },
};

/**
 * Kept apart from the screens because useTokenActionGuard opens the sheet inside ROOT_MODAL_FLOW,
 * not on the token page's stack.
 */
export const TOKEN_SECURITY_SHEETS: ScreenTable = {
  [RouteNames.MODAL.SECURITY_BADGE_BOTTOM_SHEET]: { getComponent: () => SecurityBadgeBottomSheet },
};
