import { type AreaSettings, world } from '../environment';

export const dappsSettings = {
  /** Knows sites, addresses and tokens that are traps. */
  phishingUrl: [process.env.EXPO_PUBLIC_PHISHING_URL, `${world}/phishing`],
} satisfies AreaSettings;
