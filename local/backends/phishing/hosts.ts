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

/** Only a look at the address itself finds them; a request that names them passes. */
export const scannedAddresses = {
  malicious: '0x5ca1000000000000000000000000000000005ca1',
  suspicious: '0x5ca2000000000000000000000000000000005ca2',
} as const;
