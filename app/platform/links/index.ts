import { Linking } from 'react-native';
import { checkUrl } from './checkUrl';
import { LinkError, type Links } from './types';

export { LinkError, type LinkErrorCode, type Links } from './types';

export const links: Links = {
  async open(url) {
    checkUrl(url);
    try {
      await Linking.openURL(url);
    } catch {
      // Do not rethrow the system's error: it quotes the URL, which may contain a secret.
      throw new LinkError('No app on this phone can open the link', 'failed');
    }
  },
  getInitialUrl: async () => (await Linking.getInitialURL()) ?? undefined,
  subscribe(listener) {
    const subscription = Linking.addEventListener('url', ({ url }) => listener(url));
    return () => subscription.remove();
  },
};
