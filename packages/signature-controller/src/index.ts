/** Asks the user before a message is signed, and prepares typed data for the approval screen. */

export { decodeMessage, mayBeHash } from './personalMessage';
/** Converts typed data to a tree of the signed values. */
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
