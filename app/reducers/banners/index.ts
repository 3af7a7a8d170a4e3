/*
 * Remembers the ids of dismissed banners without duplicates, and separately one campaign id, which
 * the next one overwrites.
 */
import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';

export type BannersState = {
  dismissedBanners: string[];
  /** The campaign id of the last dismissed banner. */
  lastDismissedBrazeBanner: string | null;
};

export const bannersReducer = createSliceReducer<BannersState, CreatedActions<typeof import('~/actions/banners')>>(
  { dismissedBanners: [], lastDismissedBrazeBanner: null },
  {
    // A repeated id returns the same array, so code that compares the list by reference sees no
    // change.
    DISMISS_BANNER: ({ id }, { dismissedBanners }) => ({
      dismissedBanners: dismissedBanners.includes(id) ? dismissedBanners : [...dismissedBanners, id],
    }),
    SET_LAST_DISMISSED_BRAZE_BANNER: ({ campaign }) => ({ lastDismissedBrazeBanner: campaign }),
  },
);
