/**
 * The URL of over-the-air updates, and the certificate that signs them, as a path relative to the project's folder.
 * Without both, a build has no updates.
 */
export const updatesSettings = {
  url: process.env.EXPO_PUBLIC_UPDATES_URL || undefined,
  certificateFile: process.env.EXPO_PUBLIC_UPDATES_CERTIFICATE_FILE || undefined,
} as const;
