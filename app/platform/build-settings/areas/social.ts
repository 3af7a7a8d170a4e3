import { type AreaSettings, world } from '../environment';

export const socialSettings = {
  /** The back end of social trading. Below it are /v1 and /v2. */
  socialUrl: [process.env.EXPO_PUBLIC_SOCIAL_URL, `${world}/social`],
} satisfies AreaSettings;
