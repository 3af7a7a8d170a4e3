/** Hides a slide permanently. */
export const dismissBanner = (id: string) => ({ type: 'DISMISS_BANNER', id }) as const;
/** Stores the campaign of the banner that the user dismissed last. */
export const setLastDismissedBrazeBanner = (campaign: string | null) =>
  ({ type: 'SET_LAST_DISMISSED_BRAZE_BANNER', campaign }) as const;
