import { CardProviderError, CardProviderErrorCode } from '@nembra/card-controller';

export const PIN_LENGTH = 4;
/** How long a typed digit is readable. */
export const PIN_UNMASK_DURATION_MS = 300;
/** How long a refused entry stays visible. */
export const PIN_ERROR_RESET_DELAY_MS = 1500;

export type CardPinCheck = { valid: true } | { valid: false; reason: 'length' | 'digits' | 'repeating' };

export function validateCardPin(pin: string): CardPinCheck {
  if (pin.length !== PIN_LENGTH) return { valid: false, reason: 'length' };
  if (!/^[0-9]+$/.test(pin)) return { valid: false, reason: 'digits' };
  return new Set(pin).size === 1 ? { valid: false, reason: 'repeating' } : { valid: true };
}

export type SetCardPinErrorClass = 'auth' | 'forbidden' | 'invalid_pin' | 'retryable' | 'unknown';

const BY_ISSUER_CODE: Record<string, SetCardPinErrorClass | undefined> = {
  FORBIDDEN: 'auth',
  LIVENESS_MISMATCH: 'auth',
  CARD_SET_PIN_FORBIDDEN: 'forbidden',
  INVALID_PIN_FORMAT: 'invalid_pin',
};

/** Returns what the user can do about a PIN that the issuer has refused. */
export function classifySetCardPinError(error: unknown): SetCardPinErrorClass {
  if (!(error instanceof CardProviderError)) return 'unknown';
  const { code, errorCode = '', statusCode } = error;
  if (code === CardProviderErrorCode.InvalidCredentials) return 'auth';
  const known =
    code === CardProviderErrorCode.Forbidden && Object.hasOwn(BY_ISSUER_CODE, errorCode)
      ? BY_ISSUER_CODE[errorCode]
      : undefined;
  return known ?? (statusCode === 400 ? 'invalid_pin' : 'retryable');
}
