/**
 * Where a phone asks for new scripts of the app, and the file with the certificate that signs them, from the project's
 * folder on. A build that does not name both takes no updates.
 */
export const updatesSettings = {
  url: process.env.EXPO_PUBLIC_UPDATES_URL || undefined,
  certificateFile: process.env.EXPO_PUBLIC_UPDATES_CERTIFICATE_FILE || undefined,
} as const;
