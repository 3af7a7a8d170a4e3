import { NavigationHolder } from '~/navigation/NavigationHolder';
import { phoneBrowser } from '~/platform/phone-browser';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { AppLogger } from '~/util/logger';
import { toWebPage } from './providerLinks';

/** Opens a web page of a provider, such as its support. */
export async function openProviderPage(url: string | undefined, title?: string): Promise<void> {
  if (!url || !toWebPage(url)) return;
  try {
    if (await phoneBrowser.isAvailable()) await phoneBrowser.open(url);
    else NavigationHolder.navigation?.navigate(...createWebviewNavDetails({ url, title }));
  } catch (error) {
    AppLogger.error(error, 'ErrorDetailsModal: Failed to open support URL');
  }
}
