import { CardError, CardErrorType, CardProviderError, CardProviderErrorCode } from '@nembra/card-controller';
import { strings } from '~/locales/i18n';

/** The issuer's messages for a step that has become invalid. */
export const CONTACT_EXPIRED = 'Invalid or expired contact verification ID';
export const APPLICATION_UNKNOWN = 'Onboarding ID not found';
export const PHONE_MISMATCH = 'Phone number does not match';

/** Whether the issuer's error contains one of these messages. */
export const isIssuerSaying = (error: unknown, ...words: string[]): boolean =>
  error instanceof CardError && words.some((text) => error.message.includes(text));

/** Whether no answer came, so that the issuer may or may not have processed the request. */
export function isUnanswered(error: unknown): boolean {
  const { NETWORK_ERROR, TIMEOUT_ERROR } = CardErrorType;
  const { Network, Timeout } = CardProviderErrorCode;
  if (error instanceof CardError) return error.type === NETWORK_ERROR || error.type === TIMEOUT_ERROR;
  return error instanceof CardProviderError && (error.code === Network || error.code === Timeout);
}

/** Whether the issuer has answered that the applicant's input is wrong. */
export function isRefused(error: unknown): error is CardError {
  const { CONFLICT_ERROR, INVALID_CREDENTIALS } = CardErrorType;
  return error instanceof CardError && (error.type === CONFLICT_ERROR || error.type === INVALID_CREDENTIALS);
}

/** Returns the issuer's message if it has answered, otherwise one of the app's own. */
export function getErrorMessage(error: unknown): string {
  if (isUnanswered(error)) return strings('card.card_onboarding.errors.offline');
  return isRefused(error) ? error.message : strings('card.card_onboarding.errors.unknown');
}
