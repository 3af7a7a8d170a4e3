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
  /** The profile of one recovery phrase. */
  profileId: string;
  /** The user's profile: that of the wallet's first phrase, after the others were paired with it. */
  canonicalProfileId: string;
};

export type AuthenticationControllerState = {
  isSignedIn: boolean;
  /** By entropy source, the first phrase first. The sessions' tokens are secrets and are stored elsewhere. */
  srpSessionData: Record<string, { profile: SessionProfile }>;
  /** Whether profiles still have to be paired with the first one. Absent counts as true. */
  needsProfilePairing?: boolean;
};

/** Stores the tokens between starts. */
export type TokenStorage = {
  read(): Promise<string | undefined>;
  write(tokens: string): Promise<void>;
  remove(): Promise<void>;
};

/** What the client tells the back end about itself. */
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
  /** Whether outside services may be called now. */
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
