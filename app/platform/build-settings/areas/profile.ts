import { type AreaSettings, world } from '../environment';

export const profileSettings = {
  authenticationUrl: [process.env.EXPO_PUBLIC_AUTHENTICATION_URL, `${world}/authentication`],
  userStorageUrl: [process.env.EXPO_PUBLIC_USER_STORAGE_URL, `${world}/user-storage`],
} satisfies AreaSettings;
