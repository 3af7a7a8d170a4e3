/** Logs to the console in development builds only. */
export const DevLogger = {
  log(...values: unknown[]): void {
    // biome-ignore lint/suspicious/noConsole: this is where a developer reads them.
    if (__DEV__) console.log(...values);
  },
};
