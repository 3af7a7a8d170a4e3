/** Unlocks the wallet with a passkey instead of the password. */

export { PasskeyControllerError, PasskeyControllerErrorCode, PasskeyControllerErrorMessage } from './errors';
export {
  getDefaultPasskeyControllerState,
  PasskeyController,
  type PasskeyControllerOptions,
  passkeyControllerSelectors,
} from './PasskeyController';
export type * from './types';
