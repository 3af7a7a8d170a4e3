/*
 * Pairs the variables for the URLs of login, user storage and compliance with paths under `world`,
 * which apply only when a local build leaves them unset.
 */
import { type AreaSettings, world } from '../environment';

export const profileSettings = {
  authenticationUrl: [process.env.EXPO_PUBLIC_AUTHENTICATION_URL, `${world}/authentication`],
  userStorageUrl: [process.env.EXPO_PUBLIC_USER_STORAGE_URL, `${world}/user-storage`],
  authenticatedUserStorageUrl: [
    process.env.EXPO_PUBLIC_AUTHENTICATED_USER_STORAGE_URL,
    `${world}/authenticated-user-storage`,
  ],
  complianceUrl: [process.env.EXPO_PUBLIC_COMPLIANCE_URL, `${world}/compliance`],
} satisfies AreaSettings;
