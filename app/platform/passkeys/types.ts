import type {
  AuthenticationOptions,
  AuthenticationResponse,
  RegistrationOptions,
  RegistrationResponse,
} from '@nembra/passkey-controller';

/** The phone's passkey provider. It asks the user each time. */
export type Passkeys = {
  isSupported(): boolean;
  /** Undefined if the user cancels. */
  create(options: RegistrationOptions): Promise<RegistrationResponse | undefined>;
  /** Undefined if the user cancels or no longer has such a passkey. */
  get(options: AuthenticationOptions): Promise<AuthenticationResponse | undefined>;
};
