import type { ScreenTable } from '~/util/navigation/createStack';

/** The screens in which bets are placed and cashed out. Without them prices are only shown. */
export const ORDER_SCREENS: ScreenTable = {};
