import { RouteNames } from '~/navigation/routes';
import { createStack, type ScreenTable } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions as asSheet } from '~/util/navigation/nativeStackOptions';
import { ConfirmModal } from './modals/ConfirmModal';
import { CARD_ONBOARDING_MODALS, CARD_ONBOARDING_SCREENS } from './onboarding/screens';
import { ReturnToWallet } from './ReturnToWallet';

const { CARD } = RouteNames;

const MainRoutes = createStack({
  [CARD.HOME]: { getComponent: () => ReturnToWallet },
  [CARD.RETURN_TO_WALLET]: { getComponent: () => ReturnToWallet },
  ...CARD_ONBOARDING_SCREENS,
});

const CardModalsRoutes = createStack(
  {
    [CARD.MODALS.CONFIRM_MODAL]: { getComponent: () => ConfirmModal },
    ...CARD_ONBOARDING_MODALS,
  },
  asSheet,
);

export const CardRoutes = createStack({
  [CARD.HOME]: { getComponent: () => MainRoutes },
  [CARD.MODALS.ID]: { getComponent: () => CardModalsRoutes, options: asSheet },
});

export const CARD_SCREENS: ScreenTable = {
  [CARD.ROOT]: { getComponent: () => CardRoutes },
};
