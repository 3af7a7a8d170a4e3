/** Phrases that the wallet never holds: signatures of their accounts can only come from the simulated device. */
export const ledgerPhrases = {
  own: 'dragon carbon sentence peanut notice close country embrace awesome marble blame guitar',
  other: 'opera sun glimpse alley foster sick funny there random tilt test install',
} as const;
