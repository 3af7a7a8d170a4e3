/** Asks the user before a message is signed, and reads typed data for Confirm. */

export { decodeMessage, mayBeHash } from './personalMessage';
/** Typed data as a tree of what is signed of them. */
export { countEntries, readTypedData } from './readTypedData';
export {
  getDefaultSignatureControllerState,
  SignatureController,
  type SignatureControllerOptions,
} from './SignatureController';
export { isValidSIWEOrigin, parseSignInMessage } from './signIn';
export type {
  DecodedStateChange,
  DecodingData,
  MessageParams,
  OriginalRequest,
  PageMeta,
  PersonalSignatureRequest,
  SignatureControllerActions,
  SignatureControllerEvents,
  SignatureControllerMessenger,
  SignatureControllerState,
  SignatureRequest,
  SignInMessage,
  SignInSite,
  SigningOptions,
  TypedData,
  TypedDataField,
  TypedSignatureRequest,
  ValueEntry,
  ValueTree,
} from './types';
export { DecodingDataChangeType } from './types';
