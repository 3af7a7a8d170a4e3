import { type AreaSettings, world } from '../environment';

export const profileSettings = {
  authenticationUrl: [process.env.EXPO_PUBLIC_AUTHENTICATION_URL, `${world}/authentication`],
} satisfies AreaSettings;
