/** The slide stays away for good. */
export const dismissBanner = (id: string) => ({ type: 'DISMISS_BANNER', id }) as const;
/** Whose banner was sent away last, by the name of its campaign. */
export const setLastDismissedBrazeBanner = (campaign: string | null) =>
  ({ type: 'SET_LAST_DISMISSED_BRAZE_BANNER', campaign }) as const;
