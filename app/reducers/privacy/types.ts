export type PrivacyState = {
  /** From older versions and unused: permissions decide now. */
  approvedHosts: Record<string, true>;
  revealSRPTimestamps: number[];
};
