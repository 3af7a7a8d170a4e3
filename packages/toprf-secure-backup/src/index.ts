/** Stores secrets on servers that can neither read them nor guess the password. */

export { isToprfError, ToprfError, type ToprfErrorCode } from './errors';
export { isSignedBy } from './keys';
export { blind, createKey, type Evaluation, evaluate, evaluateAlone, finalize, type KeyShare, shareKey } from './oprf';
export {
  EvaluationSchema,
  type Item,
  ItemSchema,
  KeyReplacementSchema,
  KeySchema,
  LinkSchema,
  PublicKeySchema,
  SessionSchema,
  type StoreAction,
  signedText,
  WaitSchema,
} from './protocol';
export { ToprfSecureBackup, type ToprfSecureBackupOptions } from './ToprfSecureBackup';
export type * from './types';
export { Web3AuthNetwork } from './types';
