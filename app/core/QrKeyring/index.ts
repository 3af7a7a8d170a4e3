export { qrKeyringBuilder, qrKeyringV2Builder } from './builders';
export { getQrKeyringScanner } from './qrKeyringScanner';
export { forgetQrDevice, withQrKeyring } from './withQrKeyring';
