/** A clock that nobody can set. Only the distance between two readings of one run of the app means anything. */
export type SteadyClock = {
  /** In milliseconds. On a phone it goes on in deep sleep. */
  now(): number;
};
