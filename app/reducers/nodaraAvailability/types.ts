export type NodaraAvailabilityState = {
  /** The node provider refuses service where the user is. */
  isBlocked: boolean;
};
