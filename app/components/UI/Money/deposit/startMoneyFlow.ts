import { isUserRejection } from '@nembra/primitives';
import { strings } from '~/locales/i18n';
import { AppLogger, type ErrorContext } from '~/util/logger';
import { showMoneyToast } from './showMoneyToast';

let isStarting = false;

/**
 * Runs `begin`, which opens the confirmation of a deposit or withdrawal. A second call meanwhile does nothing. Errors
 * are shown and logged, except when the user rejected the request. Returns whether `begin` succeeded.
 */
export async function startMoneyFlow(begin: () => Promise<unknown>, context: ErrorContext): Promise<boolean> {
  if (isStarting) return false;
  isStarting = true;
  try {
    await begin();
    return true;
  } catch (error) {
    if (isUserRejection(error)) return false;
    AppLogger.error(error, context);
    showMoneyToast('failure', strings('money.not_begun'), strings('money.not_begun_text'));
    return false;
  } finally {
    isStarting = false;
  }
}
