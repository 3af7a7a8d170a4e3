import { isObject, tryParseJson } from '@nembra/primitives';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { openInMain } from '~/util/navigation/openInMain';
import { handOverSecret } from '~/util/secretHandover';
import { getDashboardWebviewUrl, isOfOrigin } from './urls';

export const AGENTIC_CLI_DASHBOARD_MESSAGE_SOURCE = 'qx-agentic-cli';

export type DashboardEvent =
  | { type: 'approved'; cliToken: string }
  | { type: 'rejected' }
  | { type: 'close' }
  | { type: 'error'; message: string };

const LONGEST_TOKEN = 8_000;
const LONGEST_MESSAGE = 300;

const waiting = new Map<string, (cliToken: string | undefined) => void>();

/** Logs the command line in through the makers' dashboard, which is shown inside the app. */
export const AgenticCliDashboardWebviewService = {
  /** Opens the page. Resolves with the token for the command line, or with undefined if the user refuses. */
  requestToken({ dashboardUrl, dashboardToken }: { dashboardUrl: string; dashboardToken: string }) {
    const requestId = crypto.randomUUID();
    const answer = new Promise<string | undefined>((resolve) => waiting.set(requestId, resolve));
    const { navigation } = NavigationHolder;
    if (!navigation) throw new Error('A login has come before the screens');
    // Route parameters are stored, so the route gets only a key for the token.
    const params = { dashboardUrl, dashboardToken: handOverSecret(dashboardToken), requestId };
    openInMain(navigation, { screen: RouteNames.AGENTIC_CLI_DASHBOARD, params });
    return answer;
  },

  resolve(requestId: string, cliToken: string | undefined): void {
    waiting.get(requestId)?.(cliToken);
    waiting.delete(requestId);
  },

  /** Only the dashboard itself may load, because its page holds a login. */
  shouldLoadInWebView: (url: string): boolean => isOfOrigin(url, getDashboardWebviewUrl()),

  /** The token is put behind the "#", so that it is not sent to servers and appears in no log there. */
  buildWebViewUrl(dashboardUrl: string, dashboardToken: string): string {
    if (!AgenticCliDashboardWebviewService.shouldLoadInWebView(dashboardUrl)) {
      throw new Error('The page does not belong to the dashboard');
    }
    const [page = ''] = dashboardUrl.split('#', 1);
    return `${page}#token=${encodeURIComponent(dashboardToken)}`;
  },

  parseEvent(data: string): DashboardEvent | undefined {
    const event = tryParseJson(data);
    if (!isObject(event) || event.source !== AGENTIC_CLI_DASHBOARD_MESSAGE_SOURCE) return undefined;
    const { type, cliToken, message } = event;
    if (type === 'approved') {
      const isToken = typeof cliToken === 'string' && cliToken !== '' && cliToken.length <= LONGEST_TOKEN;
      return isToken ? { type, cliToken } : undefined;
    }
    if (type === 'rejected' || type === 'close') return { type };
    return type === 'error' ? { type, message: String(message ?? '').slice(0, LONGEST_MESSAGE) } : undefined;
  },
};
