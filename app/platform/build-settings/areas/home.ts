import { type AreaSettings, environmentKind, world } from '../environment';

export const homeSettings = {
  /** Who writes about the market. */
  digestUrl: [process.env.EXPO_PUBLIC_DIGEST_URL, `${world}/digest`],
} satisfies AreaSettings;

const isLocal = environmentKind === 'local';

/** Whose banners stand on the home. Without an address and a key nobody is asked. */
export const marketingSettings = {
  url: process.env.EXPO_PUBLIC_MARKETING_URL || (isLocal ? `${world}/marketing` : ''),
  key: process.env.EXPO_PUBLIC_MARKETING_KEY || (isLocal ? 'marketing-key-for-local-runs' : ''),
} as const;
