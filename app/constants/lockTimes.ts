/** Milliseconds without use after which a new wallet locks. */
export const DEFAULT_LOCK_TIMEOUT = 30_000;
/** The lock time with which the app never locks by itself. */
export const NEVER_LOCK = -1;
/**
 * With the app in front no lock time is shorter than this. Whoever copies a recovery phrase to paper, or reads what
 * they are about to sign, touches nothing for a while.
 */
export const MIN_LOCK_TIMEOUT_IN_FRONT = 5 * 60_000;
