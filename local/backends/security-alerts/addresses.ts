/** Requests that contain one of these addresses always get the same verdict. */
export const screenedAddresses = {
  malicious: '0xbad0000000000000000000000000000000000bad',
  suspicious: '0xd0b7000000000000000000000000000000000d0b',
  /** Harmless, but the answer takes three seconds. */
  slow: '0x5100000000000000000000000000000000000510',
  failing: '0xfa11000000000000000000000000000000000fa1',
} as const;
