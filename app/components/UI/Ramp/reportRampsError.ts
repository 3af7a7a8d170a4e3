import { AppLogger, type ErrorContext } from '~/util/logger';
import { parseUserFacingError } from './parseUserFacingError';

/** Reports a failure and gives what the user reads of it. */
export function reportRampsError(error: unknown, context: ErrorContext = {}, fallbackText: string): string {
  AppLogger.error(error, context);
  return parseUserFacingError(error, fallbackText);
}
