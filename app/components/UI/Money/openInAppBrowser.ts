import { openInBrowser } from '~/util/navigation/openInBrowser';

/** Opens a page about the money account in a new tab of the wallet's browser. */
export const openInAppBrowser = (url: string): void => openInBrowser(url, { fromMoney: true });
