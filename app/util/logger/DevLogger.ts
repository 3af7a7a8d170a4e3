/** Logs to the console in development builds only. */
export const DevLogger = {
  log(...values: unknown[]): void {
    // biome-ignore lint/suspicious/noConsole: developers read these messages in the console.
    if (__DEV__) console.log(...values);
  },
};
