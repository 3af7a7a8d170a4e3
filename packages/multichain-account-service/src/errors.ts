import type { AnyMessenger } from '@nembra/controller-host';

/** An operation ran out of its time. */
export class TimeoutError extends Error {
  override readonly name = 'TimeoutError';
}

export function isTimeoutError(error: unknown): error is TimeoutError {
  return error instanceof TimeoutError;
}

/** A provider's chain does not run in this app, or not yet. Nobody needs a report of that. */
export class NotReadyError extends Error {
  override readonly name = 'NotReadyError';
}

/** A failure that somebody should hear of, after which the caller decides how to go on. */
export class AccountServiceReport extends Error {
  override readonly name = 'AccountServiceReport';

  constructor(
    message: string,
    cause: unknown,
    readonly context: Record<string, unknown> = {},
  ) {
    super(message, { cause });
  }
}

/** Reports a failure to wherever the messenger's failures go, and returns. */
export function reportError(
  messenger: Pick<AnyMessenger, 'captureException'>,
  message: string,
  error: unknown,
  context?: Record<string, unknown>,
): void {
  messenger.captureException(new AccountServiceReport(message, error, context));
}
