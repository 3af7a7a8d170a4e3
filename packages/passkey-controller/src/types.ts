import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';
import type { KeyringControllerActions, MnemonicBytes } from '@nembra/keyring-controller';

/** All texts are base64url, unless they say otherwise. */
export type PasskeyRecord = {
  credential: {
    id: string;
    /** As the authenticator has given it, in COSE form. */
    publicKey: string;
    transports: string[];
    /** Of the authenticator's signatures. It never goes back. */
    counter: number;
  };
  /** "prf": the key comes from what the authenticator computes. Else it comes from the handle that it keeps. */
  keyDerivation: { method: 'prf'; prfSalt: string } | { method: 'userHandle' };
  /** Both are standard base64. */
  encryptedVaultKey: { ciphertext: string; iv: string };
  /** The one before, until the disk has the vault of a changed password: an app that is ended before has the old vault. */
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
  /** For the answer that follows a registration: only that may carry the key. */
  generatePostRegistrationAuthenticationOptions(params: {
    registrationResponse: RegistrationResponse;
  }): AuthenticationOptions;
  /** Keeps the passkey of both answers. The wallet has to be open. */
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
    options?: {
      renewVaultKeyProtection?: boolean;
      /** Runs after the passkey has proved its owner, before anything changes. A failure leaves the old password. */
      onVerified?(): Promise<void>;
    };
  }): Promise<void>;
  removePasskeyWithPasskeyVerification(authenticationResponse: AuthenticationResponse): Promise<void>;
  removePasskeyWithPasswordVerification(password: string): Promise<void>;
  /** Forgets the passkey of a wallet that is gone, or whose vault key is. */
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
  /** The result ends with the 16 bytes of the tag. */
  encryptAesGcm(input: { key: Uint8Array; iv: Uint8Array; data: Uint8Array }): Promise<Uint8Array>;
  decryptAesGcm(input: { key: Uint8Array; iv: Uint8Array; data: Uint8Array }): Promise<Uint8Array>;
};
