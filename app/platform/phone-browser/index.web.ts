/*
 * Simulates the phone's browser with a second tab. A page in it reports its redirects over a
 * message port, a matching URL goes to the simulated phone as a link, and the link subscription
 * then settles the waiting call. A timer settles it instead once the tab is closed. `isWaiting` is
 * shared by all calls, so that only one waits at a time.
 */
import { PAGE_BRIDGE_HELLO, readPageReport } from '@nembra/page-bridge';
import { LinkError, links } from '~/platform/links';
import { simulatedPhone } from '~/platform/simulated-phone';
import { checkWebAddress, isReturnTo } from './addresses';
import type { BrowserReturn, PhoneBrowser } from './types';

export type { BrowserReturn, PhoneBrowser } from './types';

const CLOSED_CHECK_MS = 200;

let isWaiting = false;

export const phoneBrowser: PhoneBrowser = {
  isAvailable: async () => true,

  async open(url) {
    checkWebAddress(url);
    await links.open(url);
  },

  async openUntilReturn(url, returnUrl) {
    checkWebAddress(url);
    const { origin } = new URL(url);
    // A blocked tab gives null as well, so it fails in the same way as a second call.
    const page = isWaiting ? null : window.open(url, '_blank');
    if (!page) throw new LinkError("The phone's browser could not be opened", 'failed');
    isWaiting = true;

    let resolve: (result: BrowserReturn) => void;
    const outcome = new Promise<BrowserReturn>((settle) => {
      resolve = settle;
    });
    // A browser tab cannot open the app's links, so the pages of the local back ends report the URL to which they would
    // redirect.
    const greet = (event: MessageEvent) => {
      const [port] = event.ports;
      // Listen only to the opened tab, and only while its page has the origin of `url`. After a
      // redirect to another site, the greeting is ignored.
      if (event.source !== page || event.origin !== origin || event.data !== PAGE_BRIDGE_HELLO || !port) return;
      port.onmessage = ({ data }) => {
        const report = readPageReport(data);
        const leadsBack = (report?.kind === 'leaving' || report?.kind === 'shown') && isReturnTo(returnUrl, report.url);
        if (leadsBack) simulatedPhone.openLink(report.url);
      };
    };
    addEventListener('message', greet);
    const stopLinks = links.subscribe(
      (link) => isReturnTo(returnUrl, link) && resolve({ type: 'returned', url: link }),
    );
    const timer = setInterval(() => page.closed && resolve({ type: 'closed' }), CLOSED_CHECK_MS);

    const result = await outcome;
    removeEventListener('message', greet);
    stopLinks();
    clearInterval(timer);
    page.close();
    isWaiting = false;
    return result;
  },
};
