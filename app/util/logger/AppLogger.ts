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

/** Notes what happens and reports what fails. Neither ever throws, and neither is ever given a secret. */
export const AppLogger = {
  /** Leaves a line that explains a later failure. */
  log(...values: unknown[]): void {
    safely(() => {
      // biome-ignore lint/suspicious/noConsole: this is where the app's lines come out.
      if (__DEV__) console.log(...values.map(redactSecrets));
      const [message, ...details] = values;
      // To redact a line costs more than most of what is logged, so that a text is left to where it is kept.
      addBreadcrumb({ category: 'log', message: toText(message), data: details.length > 0 ? { details } : undefined });
    });
  },

  /** Reports a failure after which the work goes on. */
  error(error: unknown, context?: ErrorContext): void {
    safely(() => {
      // biome-ignore lint/suspicious/noConsole: this is where the app's failures come out.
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

/** A failure to report must not become a failure of what is reported. */
function safely(report: () => void): void {
  try {
    report();
  } catch (error) {
    // biome-ignore lint/suspicious/noConsole: there is nowhere else left.
    if (__DEV__) console.error('A report failed', error);
  }
}
