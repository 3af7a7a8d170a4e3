export { finishQrSync, needsQrProvisioning } from './finishQrSync';
export { getFirstAddress } from './getFirstAddress';
export { type IncomingWallet, listIncomingWallets } from './listIncomingWallets';
export { reportQrSyncFailure } from './reportQrSyncFailure';
export { tellOfCutOffImport } from './tellOfCutOffImport';
