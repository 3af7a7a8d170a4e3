export { getCardSDK } from './getCardSDK';
export { resolveBaanxConfig } from './resolveBaanxConfig';
