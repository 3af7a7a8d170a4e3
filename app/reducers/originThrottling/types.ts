export type OriginThrottlingState = {
  /** The sites whose requests the user has refused. `lastRejection` in milliseconds. */
  origins: Record<string, { rejections: number; lastRejection: number }>;
};
