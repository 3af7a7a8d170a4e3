import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';
import type { KeyringControllerActions, MnemonicBytes } from '@nembra/keyring-controller';

/** All strings are base64url, unless noted otherwise. */
export type PasskeyRecord = {
  credential: {
    id: string;
    /** The authenticator's public key in COSE form. */
    publicKey: string;
    transports: string[];
    /** The authenticator's signature counter, which never decreases. */
    counter: number;
  };
  /**
   * `prf`: the key is derived from the authenticator's PRF output. `userHandle`: it is derived from the handle that
   * the authenticator stores.
   */
  keyDerivation: { method: 'prf'; prfSalt: string } | { method: 'userHandle' };
  /** Both strings are standard base64. */
  encryptedVaultKey: { ciphertext: string; iv: string };
  /**
   * The previous key, kept until the vault with the changed password is on disk: if the app ends before that, the old
   * vault is still in use.
   */
  replacedVaultKey?: { ciphertext: string; iv: string };
};

export type PasskeyControllerState = { passkeyRecord: PasskeyRecord | null };

type PrfInput = { prf?: { eval: { first: string } } };
type PrfOutput = { prf?: { enabled?: boolean; results?: { first?: string } } };

export type RegistrationOptions = {
  rp: { name: string; id: string };
  user: { id: string; name: string; displayName: string };
  challenge: string;
  pubKeyCredParams: { type: 'public-key'; alg: number }[];
  timeout: number;
  authenticatorSelection: {
    userVerification: 'required';
    authenticatorAttachment: 'platform';
    residentKey: 'preferred';
  };
  hints: string[];
  attestation: 'none';
  extensions?: PrfInput;
};

export type AuthenticationOptions = {
  challenge: string;
  rpId: string;
  allowCredentials: { id: string; type: 'public-key'; transports: string[] }[];
  userVerification: 'required';
  hints: string[];
  timeout: number;
  extensions: PrfInput;
};

export type RegistrationResponse = {
  id: string;
  response: { clientDataJSON: string; attestationObject: string; transports?: string[] };
  clientExtensionResults: PrfOutput;
};

export type AuthenticationResponse = {
  id: string;
  response: { clientDataJSON: string; authenticatorData: string; signature: string; userHandle?: string };
  clientExtensionResults: PrfOutput;
};

export type PasskeyControllerMethods = {
  isPasskeyEnrolled(): boolean;
  generateRegistrationOptions(options?: { prfAvailable?: boolean }): RegistrationOptions;
  /** Options for the authentication that follows a registration, since only its response can contain the key. */
  generatePostRegistrationAuthenticationOptions(params: {
    registrationResponse: RegistrationResponse;
  }): AuthenticationOptions;
  /** Stores the passkey from both responses. The wallet must be unlocked. */
  enrollPasskey(params: {
    registrationResponse: RegistrationResponse;
    authenticationResponse: AuthenticationResponse;
    password?: string;
  }): Promise<void>;
  generateAuthenticationOptions(): AuthenticationOptions;
  unlockWithPasskey(authenticationResponse: AuthenticationResponse): Promise<void>;
  exportSeedPhraseWithPasskey(
    authenticationResponse: AuthenticationResponse,
    keyringId?: string,
  ): Promise<MnemonicBytes>;
  exportAccountsWithPasskey(authenticationResponse: AuthenticationResponse, addresses: string[]): Promise<string[]>;
  changePasswordWithPasskeyVerification(params: {
    authenticationResponse: AuthenticationResponse;
    newPassword: string;
    options?: { renewVaultKeyProtection?: boolean };
  }): Promise<void>;
  removePasskeyWithPasskeyVerification(authenticationResponse: AuthenticationResponse): Promise<void>;
  removePasskeyWithPasswordVerification(password: string): Promise<void>;
  /** Removes the passkey when the wallet or its vault key no longer exists. */
  clearState(): void;
};

export type PasskeyControllerActions =
  | ControllerGetStateAction<'PasskeyController', PasskeyControllerState>
  | ActionsOf<'PasskeyController', PasskeyControllerMethods>;
export type PasskeyControllerEvents = ControllerStateChangeEvent<'PasskeyController', PasskeyControllerState>;
export type PasskeyControllerMessenger = Messenger<
  'PasskeyController',
  PasskeyControllerActions | KeyringControllerActions,
  PasskeyControllerEvents
>;

export type PasskeyCrypto = {
  randomBytes(length: number): Uint8Array;
  /** The result ends with the 16 bytes of the authentication tag. */
  encryptAesGcm(input: { key: Uint8Array; iv: Uint8Array; data: Uint8Array }): Promise<Uint8Array>;
  decryptAesGcm(input: { key: Uint8Array; iv: Uint8Array; data: Uint8Array }): Promise<Uint8Array>;
};
