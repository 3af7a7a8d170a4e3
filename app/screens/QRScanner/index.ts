export { createQRScannerNavDetails, QRTabSwitcherScreens } from './navigationDetails';
export { QRTabSwitcher, QRTabSwitcher as default } from './QRTabSwitcher';
export { readScannedText } from './readScannedText';
