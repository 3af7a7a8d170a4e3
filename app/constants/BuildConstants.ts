/** What the code calls by a name, whatever build it is in. Addresses and keys of outside services are build settings. */
export const BuildConstants = {
  DEEPLINKS: {
    /** Where a link comes from when nothing else is known: another app. */
    ORIGIN_DEEPLINK: 'deeplink',
  },
} as const;
