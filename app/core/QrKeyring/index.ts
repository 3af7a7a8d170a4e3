export { qrKeyringBuilder, qrKeyringV2Builder } from './builders';
export { getQrKeyringScanner, giveUpPairing } from './qrKeyringScanner';
export { forgetQrDevice, withQrKeyring } from './withQrKeyring';
