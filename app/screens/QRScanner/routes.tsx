import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { QRTabSwitcher } from './QRTabSwitcher';

export const SCANNER_SCREENS: ScreenTable = {
  [RouteNames.QR_TAB_SWITCHER]: { component: QRTabSwitcher, options: { presentation: 'modal' } },
};
