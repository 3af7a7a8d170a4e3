/** Milliseconds in the background after which a new wallet locks. */
export const DEFAULT_LOCK_TIMEOUT = 30_000;
/** The lock time with which the app never locks by itself. */
export const NEVER_LOCK = -1;
