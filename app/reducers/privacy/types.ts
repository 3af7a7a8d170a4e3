export type PrivacyState = {
  /** Left over from older versions; permissions alone decide. */
  approvedHosts: Record<string, true>;
  revealSRPTimestamps: number[];
};
