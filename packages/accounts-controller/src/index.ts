/** Keeps a record of every account of every keyring, and which one is selected. */

export {
  getUUIDFromAddressOfNormalAccount,
  getUUIDOptionsFromAddressOfNormalAccount,
} from '@nembra/keyring-controller';
export {
  AccountsController,
  type AccountsControllerMessenger,
  getDefaultAccountsControllerState,
} from './AccountsController';
export { EMPTY_ACCOUNT, findAccountByAddress } from './accountRecords';
export { isNormalKeyringType, keyringTypeToName } from './keyringTypes';
export type * from './types';
