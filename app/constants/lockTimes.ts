/** The default idle time in milliseconds after which the wallet locks. */
export const DEFAULT_LOCK_TIMEOUT = 30_000;
/** The lock time that disables automatic locking. */
export const NEVER_LOCK = -1;
/**
 * The shortest lock time in milliseconds while the app is in the foreground. A user who writes down a recovery phrase,
 * or reads a request before signing, does not touch the screen for a while.
 */
export const MIN_LOCK_TIMEOUT_IN_FRONT = 5 * 60_000;
