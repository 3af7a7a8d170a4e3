/** Screens recognise the failures by these messages. */
export const EncryptorErrorMessage = {
  WrongPassword: 'Decrypt failed: error in DoCipher, status: 2',
  InvalidVault: 'The vault cannot be read',
  InvalidJson: 'JSON Parse error: Unexpected token',
} as const;

export type EncryptorErrorCode = 'wrong-password' | 'invalid-vault' | 'invalid-json' | 'invalid-key';

export class EncryptorError extends Error {
  override readonly name = 'EncryptorError';

  constructor(
    message: string,
    readonly code: EncryptorErrorCode,
  ) {
    super(message);
  }
}

// The parser's own error quotes the text, which may contain a recovery phrase.
export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    throw new EncryptorError(EncryptorErrorMessage.InvalidJson, 'invalid-json');
  }
}
