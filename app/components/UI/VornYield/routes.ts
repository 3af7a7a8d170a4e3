/*
 * Maps two route names to their screens; each component sits behind a function, so it is fetched
 * only when the table's user calls getComponent.
 */
import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { VornEarningsDetailScreen } from './VornEarningsDetailScreen';
import { VornPromotionView } from './VornPromotionView';

export const VORN_YIELD_SCREENS: ScreenTable = {
  [RouteNames.VORN_EARNINGS_DETAIL]: { getComponent: () => VornEarningsDetailScreen },
  [RouteNames.VORN_PROMOTION]: { getComponent: () => VornPromotionView },
};
