import { RouteNames } from '~/navigation/routes';
import { createStack, type ScreenTable } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions as asSheet } from '~/util/navigation/nativeStackOptions';
import { CardConfirmModal } from './frame/CardConfirmModal';
import { ReturnToWallet } from './frame/ReturnToWallet';
import { RegionSelectorModal } from './onboarding/RegionSelectorModal';
import { CardOnboardingRoutes } from './onboarding/routes';

const { CARD } = RouteNames;

/** A line for each screen of the card. */
const MainRoutes = createStack({
  [CARD.HOME]: { getComponent: () => ReturnToWallet },
  [CARD.ONBOARDING.ROOT]: { getComponent: () => CardOnboardingRoutes },
});

/** The sheets that lie over any of them. */
const CardModalsRoutes = createStack(
  {
    [CARD.MODALS.CONFIRM_MODAL]: { getComponent: () => CardConfirmModal },
    [CARD.MODALS.REGION_SELECTOR]: { getComponent: () => RegionSelectorModal },
  },
  asSheet,
);

const CardRoutes = createStack({
  [CARD.HOME]: { getComponent: () => MainRoutes },
  [CARD.MODALS.ID]: { getComponent: () => CardModalsRoutes, options: asSheet },
});

export const CARD_SCREENS: ScreenTable = { [CARD.ROOT]: { getComponent: () => CardRoutes } };
