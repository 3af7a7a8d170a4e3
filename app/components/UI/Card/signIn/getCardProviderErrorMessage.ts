import { CardProviderError, CardProviderErrorCode } from '@nembra/card-controller';
import { strings, type TextKey } from '~/locales/i18n';

const { AccountDisabled, Forbidden, InvalidCredentials } = CardProviderErrorCode;
const UNKNOWN = 'card.card_authentication.errors.unknown_error';

const TEXTS: { [Code in CardProviderErrorCode]?: TextKey } = {
  InvalidCredentials: 'card.card_authentication.errors.invalid_credentials',
  InvalidOtp: 'card.card_authentication.errors.invalid_otp_code',
  Network: 'card.card_authentication.errors.network_error',
  Timeout: 'card.card_authentication.errors.timeout_error',
  ServerError: 'card.card_authentication.errors.server_error',
  Forbidden: 'card.card_authentication.errors.forbidden_error',
  MoneyAccountLinkedToDifferentCard: 'card.card_authentication.errors.money_account_linked_to_different_card',
};

/**
 * Returns the text for a failed request to an issuer. Outside the sign-in, the user has typed no password: refused
 * credentials then mean that the session has ended.
 */
export function getCardProviderErrorMessage(error: unknown, { isSigningIn = false } = {}): string {
  if (!(error instanceof CardProviderError)) return strings(UNKNOWN);
  const { code, errorCode, message } = error;
  if (code === AccountDisabled) return message;
  if (code === InvalidCredentials && !isSigningIn) return strings('card.card_authentication.prompt');
  const key = TEXTS[code];
  const text = strings(key ?? UNKNOWN);
  return errorCode && (!key || code === Forbidden) ? `${text} (${errorCode})` : text;
}
