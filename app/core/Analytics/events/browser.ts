/**
 * Names the events of the in-app browser: tabs, swipes, favorites, the account switch, and the
 * views and permissions of dapps.
 */
export const browserEvents = {
  BROWSER_ADD_FAVORITES: 'Browser Add Favorites',
  BROWSER_OPEN_ACCOUNT_SWITCH: 'Browser Open Account Switch',
  BROWSER_SWIPE_BACK: 'Browser Swipe Back',
  BROWSER_SWIPE_FORWARD: 'Browser Swipe Forward',
  BROWSER_SWITCH_TAB: 'Browser Switch Tab',
  DAPP_ADD_TO_FAVORITE: 'Dapp Add To Favorite',
  DAPP_VIEWED: 'Dapp Viewed',
  OPEN_DAPP_PERMISSIONS: 'Open Dapp Permissions',
} as const;
