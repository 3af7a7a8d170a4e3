import { simulatedPhone } from '~/platform/simulated-phone';
import { checkUrl } from './checkUrl';
import type { Links } from './types';

export { LinkError, type LinkErrorCode, type Links } from './types';

export const links: Links = {
  async open(url) {
    checkUrl(url);
    window.open(url, '_blank', 'noopener,noreferrer');
  },
  // To start the app with a link, open its page with `?link=` and the encoded URL.
  getInitialUrl: async () => new URLSearchParams(globalThis.location?.search).get('link') ?? undefined,
  subscribe: (listener) => simulatedPhone.onLink(listener),
};
