import { correctedNow, fetchAndRead } from '@nembra/controller-host';
import { type KeyManager, SessionError } from '@nembra/mobile-wallet-protocol';
import * as v from 'valibot';
import { EngineHolder } from '~/core/Engine/holder';
import { waitForKeychainUnlocked } from '~/core/RemoteConnections';
import { AppLogger, DevLogger } from '~/util/logger';
import { Connection } from '../Connection';
import type { HostApplicationAdapter } from '../HostApplicationAdapter';
import { whenEngineRuns, whenLoginClosed, whenOnboardingComplete } from '../readiness';
import { AgenticCliDashboardWebviewService } from './AgenticCliDashboardWebviewService';
import { maybePromptPushPermissionAfterCliLogin } from './pushNudge';
import type { AgenticCliConnectionRequest } from './request';
import { getCliDashboardTokenUrl, getDashboardWebviewUrl, isOfOrigin } from './urls';

export type AgenticContext = {
  relayURL: string;
  keymanager: KeyManager;
  hostapp: HostApplicationAdapter;
  hasConnection(id: string): boolean;
  cleanupConnection(id: string): Promise<void>;
};

const TOKEN_TIMEOUT_MS = 15_000;
const TOKEN_ATTEMPTS = 3;
const LONGEST_TOKEN = 8_000;
const TokenSchema = v.object({ token: v.pipe(v.string(), v.minLength(1), v.maxLength(LONGEST_TOKEN)) });

/**
 * Logs the command line in: both sides confirm each other by a code, the user agrees on the dashboard's page, and the
 * command line gets its token. The session then ends.
 */
export async function handleAgenticCliConnectDeeplink(
  _url: string,
  { relayURL, keymanager, hostapp, hasConnection }: AgenticContext,
  { sessionRequest, metadata, connectionType }: AgenticCliConnectionRequest,
): Promise<void> {
  const { id } = sessionRequest;
  if (hasConnection(id)) return;
  // Without a code, an attacker could make a user follow a link and get that user's token.
  if (sessionRequest.mode !== 'untrusted') throw new SessionError('The request has no one-time code', 'invalid');
  const { dashboardUrl = getDashboardWebviewUrl(), dashboardAuthUrl = getCliDashboardTokenUrl() } = connectionType;
  if (!isOfOrigin(dashboardUrl, getDashboardWebviewUrl()) || !isOfOrigin(dashboardAuthUrl, getCliDashboardTokenUrl())) {
    throw new SessionError('The link names a dashboard of somebody else', 'invalid');
  }
  await Promise.all([whenEngineRuns(), whenOnboardingComplete()]);
  const now = correctedNow();
  const record = { id, metadata, connectedAt: now, expiresAt: sessionRequest.expiresAt };
  const connection = await Connection.create(record, keymanager, relayURL, hostapp);
  try {
    await connection.connect(sessionRequest);
    // The wallet may have locked while the user typed the code on the other device.
    const { KeyringController: keyringController } = EngineHolder.context;
    await waitForKeychainUnlocked({ keyringController, context: 'SDKConnectV2::agenticCli' });
    await whenLoginClosed();
    const dashboardToken = await getDashboardToken();
    const cliToken = await AgenticCliDashboardWebviewService.requestToken({ dashboardUrl, dashboardToken });
    if (!cliToken) return;
    await sendAuthTokenToClient(connection, 'agentic-cli', cliToken);
    void maybePromptPushPermissionAfterCliLogin();
  } finally {
    await connection.disconnect();
  }
}

/** Sends the token without writing it to a log. */
export async function sendAuthTokenToClient(
  connection: Pick<Connection, 'sendResponse'>,
  label: string,
  token: string,
  scope?: string,
): Promise<void> {
  DevLogger.log('Sending auth token message:', label, { hasAuthToken: Boolean(token), scope });
  await connection.sendResponse({ type: 'auth-token', token, ...(scope !== undefined && { scope }) });
}

/** Retries, because the user has already typed a code and would have to start again. */
async function getDashboardToken(): Promise<string> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await fetchDashboardToken();
    } catch (error) {
      AppLogger.log('The token for the dashboard was not given', error);
      if (attempt === TOKEN_ATTEMPTS) throw new SessionError('The login service does not answer', 'unreachable');
    }
  }
}

/** The dashboard token tells the dashboard's page whose login it is. */
async function fetchDashboardToken(): Promise<string> {
  const bearerToken = await EngineHolder.context.AuthenticationController.getBearerToken();
  const answer = await fetchAndRead(
    getCliDashboardTokenUrl(),
    { method: 'POST', headers: { Authorization: `Bearer ${bearerToken}` }, timeoutMs: TOKEN_TIMEOUT_MS },
    (response) => response.json() as Promise<unknown>,
  );
  return v.parse(TokenSchema, answer).token;
}
