/**
 * A clock that the user cannot change. Use it only to measure the time between two readings in the same run of the app.
 */
export type SteadyClock = {
  /** In milliseconds. On a phone it continues in deep sleep. */
  now(): number;
};
