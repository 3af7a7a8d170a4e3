export { getQRType, QRType } from './getQRType';
export { createQRScannerNavDetails, QRTabSwitcherScreens } from './navigationDetails';
export { PasteCode } from './PasteCode';
export { QRTabSwitcher } from './QRTabSwitcher';
export { readScannedText } from './readScannedText';
export { TabSwitchRoom } from './TabSwitch';
export { QRScannerEventProperties, ScanResult, trackScan } from './trackScan';
export { useCameraAccess } from './useCameraAccess';
export { ViewfinderFrame } from './ViewfinderFrame';
