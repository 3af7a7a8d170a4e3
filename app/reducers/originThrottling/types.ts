export type OriginThrottlingState = {
  /** Sites whose requests the user has rejected. `lastRejection` is in milliseconds. */
  origins: Record<string, { rejections: number; lastRejection: number }>;
};
