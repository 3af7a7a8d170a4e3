export type NodaraAvailabilityState = {
  /** True if the node provider blocks the user's region. */
  isBlocked: boolean;
};
