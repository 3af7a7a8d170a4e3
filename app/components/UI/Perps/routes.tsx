import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions as asSheet } from '~/util/navigation/nativeStackOptions';
import { PerpsModalStackWithErrorGate } from './frame/PerpsModals';
import { PerpsRoot } from './frame/PerpsRoot';
import {
  PerpsFundingTransactionView,
  PerpsOrderTransactionView,
  PerpsPositionTransactionView,
} from './history/TransactionDetails';
import { PerpsHeroCardView } from './share/PerpsHeroCardView';
import { PerpsTutorialCarousel } from './tutorial/PerpsTutorialCarousel';

const { PERPS } = RouteNames;

export const PERPS_SCREENS: ScreenTable = {
  [PERPS.ROOT]: { getComponent: () => PerpsRoot },
  [PERPS.TUTORIAL]: { getComponent: () => PerpsTutorialCarousel },
  [PERPS.POSITION_TRANSACTION]: { getComponent: () => PerpsPositionTransactionView },
  [PERPS.ORDER_TRANSACTION]: { getComponent: () => PerpsOrderTransactionView },
  [PERPS.FUNDING_TRANSACTION]: { getComponent: () => PerpsFundingTransactionView },
  [PERPS.HERO_CARD]: { getComponent: () => PerpsHeroCardView },
  [PERPS.MODALS.ROOT]: { getComponent: () => PerpsModalStackWithErrorGate, options: asSheet },
};
