export const MAX_BROWSER_TABS = 20;
/** How many tabs keep their page loaded, including the active one. */
export const MAX_MOUNTED_TABS = 5;
