import { redactSecrets } from '@nembra/redaction';
import { addBreadcrumb, captureException } from '~/util/errorReports/client';

export type ErrorContext =
  | string
  | {
      message?: string;
      tags?: Record<string, string | number | boolean>;
      extras?: Record<string, unknown>;
      context?: { name: string; data: Record<string, unknown> };
      [detail: string]: unknown;
    };

/** Logs events and reports errors. Neither method throws; never pass a secret to them. */
export const AppLogger = {
  /** Adds a line to the log that is sent with later error reports. */
  log(...values: unknown[]): void {
    safely(() => {
      // biome-ignore lint/suspicious/noConsole: the app's log is written here.
      if (__DEV__) console.log(...values.map(redactSecrets));
      const [message, ...details] = values;
      // Redaction is slow, and `addBreadcrumb` redacts the message anyway.
      addBreadcrumb({ category: 'log', message: toText(message), data: details.length > 0 ? { details } : undefined });
    });
  },

  /** Reports an error that the app has recovered from. */
  error(error: unknown, context?: ErrorContext): void {
    safely(() => {
      // biome-ignore lint/suspicious/noConsole: the app's errors are written here.
      if (__DEV__) console.error(redactSecrets(error), redactSecrets(context));
      const {
        message,
        tags,
        extras,
        context: named,
        ...details
      } = typeof context === 'string' ? { message: context } : (context ?? {});
      captureException(error, {
        tags,
        extra: { message, ...extras, ...details },
        contexts: named && { [named.name]: named.data },
      });
    });
  },
};

function toText(value: unknown): string {
  return typeof value === 'string' ? value : JSON.stringify(redactSecrets(value));
}

/** An error while reporting must not reach the caller. */
function safely(report: () => void): void {
  try {
    report();
  } catch (error) {
    // biome-ignore lint/suspicious/noConsole: the logger itself has failed, so only the console is left.
    if (__DEV__) console.error('A report failed', error);
  }
}
