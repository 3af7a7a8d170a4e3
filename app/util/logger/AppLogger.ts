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
    // biome-ignore lint/suspicious/noConsole: this is where the app's lines come out.
    if (__DEV__) console.log(...values);
  },

  /** Reports a failure after which the work goes on. */
  error(error: unknown, context?: ErrorContext): void {
    // biome-ignore lint/suspicious/noConsole: this is where the app's failures come out.
    if (__DEV__) console.error(error, context);
  },
};
