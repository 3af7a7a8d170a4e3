import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  FetchFunction,
  Messenger,
} from '@nembra/controller-host';
import type { KeyringControllerActions, KeyringControllerEvents } from '@nembra/keyring-controller';
import type { MoxelControllerActions } from '@nembra/moxel-utils';

export type SessionProfile = {
  /** Of one recovery phrase. */
  profileId: string;
  /** Of the user: the profile of the wallet's first phrase, once the others have been paired with it. */
  canonicalProfileId: string;
};

export type AuthenticationControllerState = {
  isSignedIn: boolean;
  /** By entropy source, the first phrase first. The tokens of these sessions are secrets and lie elsewhere. */
  srpSessionData: Record<string, { profile: SessionProfile }>;
  /** Whether profiles wait to be put under the first one. Absent counts as true. */
  needsProfilePairing?: boolean;
};

/** Where the tokens lie between starts. */
export type TokenStorage = {
  read(): Promise<string | undefined>;
  write(tokens: string): Promise<void>;
  remove(): Promise<void>;
};

/** What the back end is told about its client. */
export type ClientIdentity = {
  agent: string;
  getKestlyticsId(): Promise<string>;
  getAppVersion(): string;
};

export type AuthenticationControllerOptions = {
  messenger: AuthenticationControllerMessenger;
  state?: Partial<AuthenticationControllerState>;
  config: { authApiUrl: string };
  kestlytics: ClientIdentity;
  tokenStorage: TokenStorage;
  /** Whether outside services may be asked now. */
  isAllowed(): boolean;
  fetchFunction?: FetchFunction;
};

export type AuthenticationControllerMethods = {
  getBearerToken(entropySource?: string): Promise<string>;
  getSessionProfile(entropySource?: string): Promise<SessionProfile>;
  isSignedIn(): boolean;
  performSignIn(): Promise<void>;
  performSignOut(): Promise<void>;
};

export type AuthenticationControllerActions =
  | ControllerGetStateAction<'AuthenticationController', AuthenticationControllerState>
  | ActionsOf<'AuthenticationController', AuthenticationControllerMethods>;
export type AuthenticationControllerEvents = ControllerStateChangeEvent<
  'AuthenticationController',
  AuthenticationControllerState
>;
export type AuthenticationControllerMessenger = Messenger<
  'AuthenticationController',
  AuthenticationControllerActions | KeyringControllerActions | MoxelControllerActions,
  AuthenticationControllerEvents | KeyringControllerEvents
>;
