/*
 * Maps the two DeFi routes to their screens, the full list and one protocol's details, each
 * through a function returning the component.
 */
import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { DeFiFullView } from './DeFiFullView';
import { DeFiProtocolPositionDetails } from './details/DeFiProtocolPositionDetails';

export const DEFI_SCREENS: ScreenTable = {
  [RouteNames.WALLET.DEFI_FULL_VIEW]: { getComponent: () => DeFiFullView },
  [RouteNames.DEFI_PROTOCOL_POSITION_DETAILS]: { getComponent: () => DeFiProtocolPositionDetails },
};
