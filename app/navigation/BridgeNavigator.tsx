import { TRADE_DETAILS_SCREENS } from '~/components/UI/Activity/routes';
import { BATCH_SELL_SCREENS, BATCH_SELL_SHEETS } from '~/components/UI/BatchSell/routes';
import { BRIDGE_SCREENS, BRIDGE_SHEETS } from '~/components/UI/Bridge/routes';
import { HARDWARE_STEPS_SCREENS } from '~/components/UI/HardwareSteps/routes';
import { createStack, type ScreenTable } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions as asSheet } from '~/util/navigation/nativeStackOptions';
import { RouteNames } from './routes';

const { BRIDGE } = RouteNames;

/** The screens of swaps, bridges and batch sales. Each feature folder exports its own. */
const BridgeFlow = createStack({
  ...BRIDGE_SCREENS,
  ...BATCH_SELL_SCREENS,
  ...HARDWARE_STEPS_SCREENS,
  ...TRADE_DETAILS_SCREENS,
});

/** The sheets of the same features, which can open above any screen. */
const BridgeModals = createStack({ ...BRIDGE_SHEETS, ...BATCH_SELL_SHEETS }, asSheet);

export const BRIDGE_NAVIGATORS: ScreenTable = {
  [BRIDGE.ROOT]: { getComponent: () => BridgeFlow },
  [BRIDGE.MODALS.ROOT]: { getComponent: () => BridgeModals, options: asSheet },
};
