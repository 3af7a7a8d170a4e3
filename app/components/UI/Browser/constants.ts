export const MAX_BROWSER_TABS = 20;
/** Tabs whose pages stay alive while another is in front. */
export const MAX_MOUNTED_TABS = 5;
