export {
  AccountsController,
  type AccountsControllerMessenger,
  getDefaultAccountsControllerState,
} from './AccountsController';
export { EMPTY_ACCOUNT, findAccountByAddress } from './accountRecords';
export { isNormalKeyringType, keyringTypeToName } from './keyringTypes';
export { getUUIDFromAddressOfNormalAccount, getUUIDOptionsFromAddressOfNormalAccount } from './normalAccountId';
export type * from './types';
