export { getCardSDK } from './getCardSDK';
export { resolveBaanxConfig } from './resolveBaanxConfig';
export {
  finishSpendingDelegation,
  type SpendingDelegation,
  submitSpendingDelegation,
  UserCancelledError,
} from './spendingDelegation';
