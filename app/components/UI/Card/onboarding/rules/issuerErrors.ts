import { CardError, CardErrorType, CardProviderError, CardProviderErrorCode } from '@nembra/card-controller';
import { strings } from '~/locales/i18n';

/** The issuer's messages for a step that has become invalid. */
export const CONTACT_EXPIRED = 'Invalid or expired contact verification ID';
export const APPLICATION_UNKNOWN = 'Onboarding ID not found';
export const PHONE_MISMATCH = 'Phone number does not match';

/** Whether the issuer's error contains one of these messages. */
export const isIssuerSaying = (error: unknown, ...words: string[]): boolean =>
  error instanceof CardError && words.some((text) => error.message.includes(text));

/** Returns the issuer's message if it has answered, otherwise one of the app's own. */
export function getErrorMessage(error: unknown): string {
  const type = error instanceof CardError ? error.type : undefined;
  const code = error instanceof CardProviderError ? error.code : undefined;
  const { Network, Timeout } = CardProviderErrorCode;
  if (
    type === CardErrorType.NETWORK_ERROR ||
    type === CardErrorType.TIMEOUT_ERROR ||
    code === Network ||
    code === Timeout
  ) {
    return strings('card.card_onboarding.errors.offline');
  }
  if (
    error instanceof CardError &&
    (type === CardErrorType.CONFLICT_ERROR || type === CardErrorType.INVALID_CREDENTIALS)
  ) {
    return error.message;
  }
  return strings('card.card_onboarding.errors.unknown');
}
