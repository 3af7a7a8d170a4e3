export { decodeMessage } from './personalMessage';
export {
  getDefaultSignatureControllerState,
  SignatureController,
  type SignatureControllerOptions,
} from './SignatureController';
export { isValidSIWEOrigin } from './signIn';
export type {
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
} from './types';
