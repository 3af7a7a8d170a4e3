/** Hosts that begin with these words have a fixed verdict: `malicious.sites.localhost`, `listed.example`. */
export const scannedSites = {
  /** On the block list, although a scan finds nothing. */
  listed: 'listed',
  malicious: 'malicious',
  suspicious: 'suspicious',
  verified: 'verified',
  /** Harmless, but its scan takes three seconds. */
  slow: 'slow',
  /** The service returns no verdict. */
  unscannable: 'unscannable',
} as const;

/** Only scans of the address itself report these. The check of a request that contains one finds nothing. */
export const scannedAddresses = {
  malicious: '0x5ca1000000000000000000000000000000005ca1',
  suspicious: '0x5ca2000000000000000000000000000000005ca2',
} as const;
