import { type AreaSettings, pagesOf, world } from '../environment';

const sockets = world.replace(/^http/, 'ws');
const dashboard = pagesOf('dashboard');

export const remoteDappsSettings = {
  /** The relay of apps that speak the first version of the protocol. */
  sdkRelayUrl: [process.env.EXPO_PUBLIC_SDK_RELAY_URL, `${sockets}/sdk-relay/connection/websocket`],
  /** The relay of the second version, over which a wallet also moves to a new phone. */
  connectRelayUrl: [process.env.EXPO_PUBLIC_CONNECT_RELAY_URL, `${sockets}/connect-relay/connection/websocket`],
  /** The page of the makers' dashboard on which the command line is logged in. */
  dashboardLoginUrl: [process.env.EXPO_PUBLIC_DASHBOARD_LOGIN_URL, `${dashboard}/agentic/login`],
  /** The page on which is approved what the command line wants to do. */
  agenticApprovalUrl: [process.env.EXPO_PUBLIC_AGENTIC_APPROVAL_URL, `${dashboard}/agentic/approval`],
} satisfies AreaSettings;
