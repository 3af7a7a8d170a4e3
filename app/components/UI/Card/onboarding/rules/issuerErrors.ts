import { CardError, CardErrorType, CardProviderError, CardProviderErrorCode } from '@nembra/card-controller';
import { strings } from '~/locales/i18n';

/** What the issuer says when a step of the application is of no use any more. */
export const CONTACT_EXPIRED = 'Invalid or expired contact verification ID';
export const APPLICATION_UNKNOWN = 'Onboarding ID not found';
export const PHONE_MISMATCH = 'Phone number does not match';

/** Whether the issuer has said one of these. */
export const isIssuerSaying = (error: unknown, ...words: string[]): boolean =>
  error instanceof CardError && words.some((text) => error.message.includes(text));

/** The issuer's own words where it has answered, and ours where it has not. */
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
