import { strings } from '~/locales/i18n';
import type { RampNavigation } from '../flowNavigation';
import { failSession } from '../headless/sessions';
import { reportRampsError } from '../reportRampsError';

/**
 * Reports an error to the feature that started the purchase, as a text for the user, and closes the purchase's screens.
 */
export function failHeadlessPurchase(
  sessionId: string | undefined,
  failure: unknown,
  navigation: Pick<RampNavigation, 'dismissFlow'>,
): void {
  const context = { message: 'A purchase with the native provider failed' };
  const text = reportRampsError(failure, context, strings('deposit.buildQuote.unexpectedError'));
  // If the session has already ended, the user may be on another screen, which must not be closed.
  if (failSession(sessionId, new Error(text))) navigation.dismissFlow();
}
