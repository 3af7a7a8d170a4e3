import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { PerpsRoot } from './frame/PerpsRoot';

const { PERPS } = RouteNames;

export const PERPS_SCREENS: ScreenTable = {
  [PERPS.ROOT]: { getComponent: () => PerpsRoot },
};
