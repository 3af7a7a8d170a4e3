import { AppLogger, type ErrorContext } from '~/util/logger';
import { parseUserFacingError } from './parseUserFacingError';

/** Logs an error and returns its text for the user. */
export function reportRampsError(error: unknown, context: ErrorContext = {}, fallbackText: string): string {
  AppLogger.error(error, context);
  return parseUserFacingError(error, fallbackText);
}
