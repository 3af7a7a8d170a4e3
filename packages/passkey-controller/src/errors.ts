/**
 * Holds the stable codes, the matching messages and the error class with which the passkey code
 * reports failures. Codes and messages share their keys, so `PasskeyControllerError.of` needs just
 * a key to fill in both. The instance then carries the code, an optional context and the
 * underlying error, and can render itself as a plain object or as text.
 */
export const PasskeyControllerErrorCode = {
  AlreadyEnrolled: 'already_enrolled',
  NoRegistrationCeremony: 'no_registration_ceremony',
  NotEnrolled: 'not_enrolled',
  MissingKeyMaterial: 'missing_key_material',
  VaultKeyDecryptionFailed: 'vault_key_decryption_failed',
  VaultKeyMismatch: 'vault_key_mismatch',
  AuthenticationVerificationFailed: 'authentication_verification_failed',
  RegistrationVerificationFailed: 'registration_verification_failed',
  VaultKeyRenewalFailed: 'vault_key_renewal_failed',
  EnrollmentPasswordRequired: 'enrollment_password_required',
} as const;
export type PasskeyControllerErrorCode = (typeof PasskeyControllerErrorCode)[keyof typeof PasskeyControllerErrorCode];

/**
 * The Record type ties this table to the codes: a new code without a message here does not
 * compile.
 */
export const PasskeyControllerErrorMessage: Record<keyof typeof PasskeyControllerErrorCode, string> = {
  AlreadyEnrolled: 'A passkey is enrolled already',
  NoRegistrationCeremony: 'No registration waits for this answer',
  NotEnrolled: 'No passkey is enrolled',
  MissingKeyMaterial: 'The passkey has not given what the key is made of',
  VaultKeyDecryptionFailed: 'The passkey does not open the vault key',
  VaultKeyMismatch: 'The passkey opens another vault key',
  AuthenticationVerificationFailed: "The passkey's answer is not valid",
  RegistrationVerificationFailed: 'The new passkey is not valid',
  VaultKeyRenewalFailed: 'The passkey could not take over the new vault key',
  EnrollmentPasswordRequired: 'Enrolling a passkey needs the password',
};

type ErrorDetails = { cause?: Error; code?: PasskeyControllerErrorCode; context?: Record<string, unknown> };

export class PasskeyControllerError extends Error {
  override readonly name = 'PasskeyControllerError';
  readonly code?: PasskeyControllerErrorCode;
  readonly context?: Record<string, unknown>;

  /**
   * Takes a details object or a bare error, which then becomes the cause and leaves code and
   * context undefined.
   */
  constructor(message: string, details: Error | ErrorDetails = {}) {
    const { cause, code, context } = details instanceof Error ? { cause: details } : details;
    super(message, cause && { cause });
    this.code = code;
    this.context = context;
  }

  static of(name: keyof typeof PasskeyControllerErrorCode, cause?: unknown): PasskeyControllerError {
    // A caught value that is not an Error is dropped instead of kept as the cause.
    const details = { code: PasskeyControllerErrorCode[name], ...(cause instanceof Error && { cause }) };
    return new PasskeyControllerError(PasskeyControllerErrorMessage[name], details);
  }

  toJSON() {
    const { name, message, code, context, stack, cause } = this;
    // JSON.stringify would turn a plain Error into {}, so its fields are copied by hand. A cause
    // of the cause is left out.
    const from = cause instanceof Error ? { name: cause.name, message: cause.message, stack: cause.stack } : undefined;
    return { name, message, code, context, stack, cause: from };
  }

  override toString(): string {
    const code = this.code ? ` [${this.code}]` : '';
    return `${this.name}: ${this.message}${code}${this.cause ? `\n  Caused by: ${this.cause}` : ''}`;
  }
}
