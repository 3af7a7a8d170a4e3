export { checkRemoteSubject, createRemoteBridge, type RemoteBridgeOptions } from './createRemoteBridge';
export { describeClaim } from './describeClaim';
export { openSecretStore, type SecretStore } from './openSecretStore';
export {
  getOriginProvenance,
  type OriginProvenance,
  removeOriginProvenance,
  stampOriginProvenance,
} from './originProvenance';
export { connectionsChanged, type ListedConnection, RemoteConnections, revokePermissions } from './RemoteConnections';
export { type JournalEntry, RequestJournal } from './RequestJournal';
export { type Outcome, recallOutcome } from './recallOutcome';
export type * from './tables';
export { type ConnectionFailure, tellOfFailure } from './tellOfFailure';
export { getRequestSourceForTransport, RemoteTransport } from './transports';
export { untilBatchesEnd } from './untilTransactions';
export { waitForKeychainUnlocked } from './waitForKeychainUnlocked';
