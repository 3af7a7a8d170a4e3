import { strings } from '~/locales/i18n';
import type { RampNavigation } from '../flowNavigation';
import { failSession } from '../headless/sessions';
import { reportRampsError } from '../reportRampsError';

/** Tells the feature that buys what has failed, in words for its user, and leaves the screens of the purchase. */
export function failHeadlessPurchase(
  sessionId: string | undefined,
  failure: unknown,
  navigation: Pick<RampNavigation, 'dismissFlow'>,
): void {
  const context = { message: 'A purchase with the native provider failed' };
  const text = reportRampsError(failure, context, strings('deposit.buildQuote.unexpectedError'));
  // Whoever has left them before would lose the screen that they are on by now.
  if (failSession(sessionId, new Error(text))) navigation.dismissFlow();
}
