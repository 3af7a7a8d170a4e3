import { correctedNow } from '@nembra/controller-host';
import { ApprovalType, isClearedRequest, isUserRejection, providerErrors } from '@nembra/primitives';
import { BuildConstants } from '~/constants/BuildConstants';
import type { EngineHolder } from '~/core/Engine/holder';
import { isProviderMessage } from '~/core/RelaySessions';
import { requestUserApproval } from '~/core/RPCMethods';
import type { Connection } from './Connection';
import { MessageType } from './constants';
import { getSDKConnect } from './holder';

const CODES = 3;

type MessageOptions = {
  message: Record<string, unknown>;
  info: { expiresAt?: number };
  engine: typeof EngineHolder;
  connection: Connection;
};

/**
 * Handles a request of an app. If the app had left and is no longer approved, the user has to let it in again first.
 */
export async function handleConnectionMessage({ message, info, connection }: MessageOptions): Promise<void> {
  if (!isProviderMessage(message) || typeof message.data.method !== 'string') return;
  const { name, data } = message;
  const { session } = connection;
  if (!session) throw new Error('The channel is not ready');
  await session.remember({ name, data }, info);
  const fail = (error: unknown) => {
    const { code, message: reason } = error as { code?: number; message: string };
    const answer = { jsonrpc: '2.0', id: data.id, error: { code: code ?? -32603, message: reason } };
    return session.answer({ name, data: answer });
  };
  if (connection.lastAuthorized <= Date.now()) {
    connection.approvalPromise ??= session.bridge.guardRequest(data.id, (id) => askToGoOn(connection, id));
    try {
      await connection.approvalPromise;
    } catch (error) {
      const isRefused = isUserRejection(error) && !isClearedRequest(error);
      // A refusal has ended the channel, and the user may also have ended it meanwhile.
      if (!isRefused && connection.session === session) await fail(error);
      return;
    } finally {
      connection.approvalPromise = undefined;
    }
  }
  if (info.expiresAt !== undefined && info.expiresAt <= correctedNow()) return;
  try {
    connection.receive({ name, data }, info);
  } catch (error) {
    await fail(error);
  }
}

/**
 * Asks the user whether the app may continue. After a scanned code, the user picks the number that the app shows,
 * which proves that they see this very app.
 */
async function askToGoOn(connection: Connection, id: string): Promise<void> {
  const { channelId, origin, originatorInfo } = connection;
  const { url = '', title, icon, apiVersion } = originatorInfo ?? {};
  const hasCode = origin === BuildConstants.DEEPLINKS.ORIGIN_QR_CODE && apiVersion !== undefined;
  connection.otps = hasCode ? drawCodes() : undefined;
  if (connection.otps) {
    await connection.remote.sendMessage({ type: MessageType.OTP, data: { otpAnswer: connection.otps[0] ?? 0 } });
  }
  const pageMeta = {
    channelId,
    url: url || title || channelId,
    title,
    icon,
    origin,
    reconnect: true,
    apiVersion,
    otps: connection.otps,
    analytics: {
      request_source: BuildConstants.REQUEST_SOURCES.SDK_REMOTE_CONN,
      request_platform: originatorInfo?.platform,
    },
  };
  try {
    await requestUserApproval({
      id,
      type: ApprovalType.ConnectAccounts,
      requestData: {},
      origin: BuildConstants.QX_SDK.SDK_REMOTE_ORIGIN + channelId,
      channelId,
      getPageMeta: () => JSON.parse(JSON.stringify(pageMeta)),
    });
  } catch (error) {
    // The wallet was locked, or the user was not asked at all. That is no refusal, and the app may ask again.
    if (!isUserRejection(error) || isClearedRequest(error)) throw error;
    getSDKConnect()?.removeInBackground(channelId);
    throw providerErrors.userRejectedRequest();
  }
  getSDKConnect()?.approveHost({ host: BuildConstants.QX_SDK.SDK_REMOTE_ORIGIN + channelId });
}

/** The first code is the right one. */
function drawCodes(): number[] {
  const codes = new Set<number>();
  while (codes.size < CODES) {
    const [random = 0] = crypto.getRandomValues(new Uint32Array(1));
    codes.add(10 + (random % 90));
  }
  return [...codes];
}
