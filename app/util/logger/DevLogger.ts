import { setDebugLogSink } from '@nembra/controller-host';
import { redactSecrets } from '@nembra/redaction';

/** Logs to the console in development builds only. */
export const DevLogger = {
  log(...values: unknown[]): void {
    // biome-ignore lint/suspicious/noConsole: developers read these messages in the console.
    if (__DEV__) console.log(...values);
  },
};

/** Writes the debug logs of the packages to the console, as verbose messages. Call it in development builds only. */
export function showDebugLogs(): void {
  setDebugLogSink((name, message, ...details) => {
    // biome-ignore lint/suspicious/noConsole: developers read these messages in the console.
    console.debug(`${name}: ${redactSecrets(message)}`, ...details.map(redactSecrets));
  });
}
