import { type AreaSettings, environmentKind, world } from '../environment';

export const homeSettings = {
  /** The service for articles about the market. */
  digestUrl: [process.env.EXPO_PUBLIC_DIGEST_URL, `${world}/digest`],
} satisfies AreaSettings;

const isLocal = environmentKind === 'local';

/** The service for the home screen's banners. Without a URL and a key, no request is sent. */
export const marketingSettings = {
  url: process.env.EXPO_PUBLIC_MARKETING_URL || (isLocal ? `${world}/marketing` : ''),
  key: process.env.EXPO_PUBLIC_MARKETING_KEY || (isLocal ? 'marketing-key-for-local-runs' : ''),
} as const;
