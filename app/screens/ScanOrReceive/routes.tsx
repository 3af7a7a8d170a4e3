import { RouteNames } from '~/navigation/routes';
import { QRTabSwitcher } from '~/screens/QRScanner';
import type { ScreenTable } from '~/util/navigation/createStack';
import { ReceiveTab } from './ReceiveTab';

const ScanOrReceive = () => <QRTabSwitcher receiveTab={<ReceiveTab />} />;

export const SCANNER_SCREENS: ScreenTable = {
  [RouteNames.QR_TAB_SWITCHER]: { getComponent: () => ScanOrReceive, options: { presentation: 'modal' } },
};
