import { type AreaSettings, pagesOf, world } from '../environment';

const sockets = world.replace(/^http/, 'ws');
const dashboard = pagesOf('dashboard');

export const remoteDappsSettings = {
  /** The relay for apps that use version 1 of the protocol. */
  sdkRelayUrl: [process.env.EXPO_PUBLIC_SDK_RELAY_URL, `${sockets}/sdk-relay/connection/websocket`],
  /** The relay for version 2, which also transfers a wallet to a new phone. */
  connectRelayUrl: [process.env.EXPO_PUBLIC_CONNECT_RELAY_URL, `${sockets}/connect-relay/connection/websocket`],
  /** The dashboard's page for the login of the command-line tool. */
  dashboardLoginUrl: [process.env.EXPO_PUBLIC_DASHBOARD_LOGIN_URL, `${dashboard}/agentic/login`],
  /** The page where the user approves actions of the command-line tool. */
  agenticApprovalUrl: [process.env.EXPO_PUBLIC_AGENTIC_APPROVAL_URL, `${dashboard}/agentic/approval`],
} satisfies AreaSettings;
