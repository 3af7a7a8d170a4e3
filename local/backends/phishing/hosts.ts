/** The first word of a host that always gets the same verdict: `malicious.sites.localhost`, `listed.example`. */
export const scannedSites = {
  /** On the list; a scan finds nothing. */
  listed: 'listed',
  malicious: 'malicious',
  suspicious: 'suspicious',
  verified: 'verified',
  /** Harmless, after three seconds. */
  slow: 'slow',
  /** The service has no answer about it. */
  unscannable: 'unscannable',
} as const;
