/** New scripts of the app, which it fetches itself instead of waiting for the store. */
export type AppUpdates = {
  /** A build takes updates only if it names their address and the certificate that they are signed by. */
  readonly isAvailable: boolean;
  getRunningUpdate(): RunningUpdate;
  /** Asks whether there is another script than the one that runs. */
  check(): Promise<{ isAvailable: boolean; isRollBackToEmbedded: boolean }>;
  /** Gets it ready for the next start. Fails unless it is signed and whole; the present script stays then. */
  fetch(): Promise<{ isNew: boolean; isRollBackToEmbedded: boolean }>;
  /** Starts the app again, with the newest script that is ready. */
  restart(): Promise<void>;
};

/** The script that runs, and where it came from. */
export type RunningUpdate = {
  id: string;
  isEmbedded: boolean;
  runtimeVersion: string;
  /** Of a script that was delivered after the installation. */
  manifest?: {
    metadata?: { updateGroup?: unknown };
    extra?: { expoClient?: { owner?: string; slug?: string } };
  };
};
