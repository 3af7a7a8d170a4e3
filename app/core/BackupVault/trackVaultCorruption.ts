/*
 * Recognises messages about a lost or damaged vault by comparing them, in lower case, with a list
 * of known texts. A message that contains one of them becomes an analytics event. If building or
 * sending the event throws, the error is logged and the caller goes on.
 */
import { NO_VAULT_IN_BACKUP_ERROR, VAULT_CREATION_ERROR, VAULT_ERROR } from '~/constants/error';
import { KestlyticsEvents } from '~/core/Analytics';
import { AnalyticsEventBuilder, type AnalyticsProperties, analytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';

const VAULT_ERROR_TEXTS = [
  'invalid vault in keyringcontroller',
  'existing user missing vault in keyringcontroller',
  VAULT_CREATION_ERROR,
  NO_VAULT_IN_BACKUP_ERROR,
  VAULT_ERROR,
].map((text) => text.toLowerCase());

/** Whether an error message is about a lost or damaged vault. */
export function isVaultRelatedError(message: string | undefined): boolean {
  const text = message?.toLowerCase() ?? '';
  return VAULT_ERROR_TEXTS.some((known) => text.includes(known));
}

/** Reports a lost or damaged vault, and ignores any other message. */
export function trackVaultCorruption(errorMessage: string, properties: AnalyticsProperties): void {
  if (!isVaultRelatedError(errorMessage)) return;
  try {
    // `properties` comes last, so an `error_message` of the caller would replace this one.
    const event = AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.VAULT_CORRUPTION_DETECTED)
      .addProperties({ error_message: errorMessage, ...properties })
      .build();
    analytics.trackEvent(event);
  } catch (error) {
    AppLogger.error(error, 'Error tracking vault corruption event - analytics tracking failed');
  }
}
