/** Over-the-air updates: new scripts that the app downloads itself, without the store. */
export type AppUpdates = {
  /** True only in builds that set the updates' URL and the certificate that signs them. */
  readonly isAvailable: boolean;
  getRunningUpdate(): RunningUpdate;
  /** Checks whether a different script than the running one is available. */
  check(): Promise<{ isAvailable: boolean; isRollBackToEmbedded: boolean }>;
  /**
   * Downloads the update for the next start. Rejects if it is incomplete or not signed; the current script then stays.
   */
  fetch(): Promise<{ isNew: boolean; isRollBackToEmbedded: boolean }>;
  /** Restarts the app with the newest downloaded script. */
  restart(): Promise<void>;
};

/** The running script and its source. */
export type RunningUpdate = {
  id: string;
  isEmbedded: boolean;
  runtimeVersion: string;
  /** Present if the script was downloaded after the installation. */
  manifest?: {
    metadata?: { updateGroup?: unknown };
    extra?: { expoClient?: { owner?: string; slug?: string } };
  };
};
