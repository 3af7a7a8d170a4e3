import type { AnyMessenger } from '@nembra/controller-host';

export class TimeoutError extends Error {
  override readonly name = 'TimeoutError';
}

export function isTimeoutError(error: unknown): error is TimeoutError {
  return error instanceof TimeoutError;
}

/** A provider's chain does not run in this app, or not yet. This is normal, and is not reported. */
export class NotReadyError extends Error {
  override readonly name = 'NotReadyError';
}

/** A failure to report, after which the caller continues. */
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

/** Reports a failure through the messenger, and returns. */
export function reportError(
  messenger: Pick<AnyMessenger, 'captureException'>,
  message: string,
  error: unknown,
  context?: Record<string, unknown>,
): void {
  messenger.captureException(new AccountServiceReport(message, error, context));
}
