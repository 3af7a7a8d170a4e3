import type {
  AuthenticationOptions,
  AuthenticationResponse,
  RegistrationOptions,
  RegistrationResponse,
} from '@nembra/passkey-controller';

/** The phone's keeper of passkeys. It asks its owner each time. */
export type Passkeys = {
  isSupported(): boolean;
  /** Nothing when the owner has said no. */
  create(options: RegistrationOptions): Promise<RegistrationResponse | undefined>;
  /** Nothing when the owner has said no, or has no such passkey any more. */
  get(options: AuthenticationOptions): Promise<AuthenticationResponse | undefined>;
};
