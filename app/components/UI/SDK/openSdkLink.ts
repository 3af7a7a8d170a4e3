import { base64 } from '@scure/base';
import type { OpenedLink } from '~/core/DeeplinkManager';
import { showConnectionError } from '~/core/RelaySessions';
import { parseOriginatorInfo, startSDKConnect } from '~/core/SDKConnect';
import { AppLogger } from '~/util/logger';

/** Transport of an app on this phone that receives its answers as links. */
const BY_LINKS = 'deeplinking';

/** Connects an app that uses the first version of the SDK, or handles its request. An unusable link shows an error. */
export async function openSdkLink({ params, origin }: Pick<OpenedLink, 'params' | 'origin'>): Promise<void> {
  const { channelId, pubkey, originatorInfo, comm, message, v } = params;
  const text = (name: string) => (typeof params[name] === 'string' ? params[name] : '');
  try {
    const sdk = await startSDKConnect();
    if (comm === BY_LINKS || message !== undefined) {
      await sdk.deeplinkingService?.handleConnection({
        channelId,
        originatorInfo,
        dappPublicKey: pubkey,
        scheme: text('scheme'),
        request: message === undefined ? text('request') || undefined : decode(message),
        url: text('url'),
      });
      return;
    }
    await sdk.connectToChannel({
      channelId,
      origin,
      otherPublicKey: pubkey,
      originatorInfo: parseOriginatorInfo({ base64OriginatorInfo: originatorInfo }),
      protocolVersion: Number(v) || 1,
    });
  } catch (error) {
    AppLogger.error(error, 'An app could not be connected by its link');
    showConnectionError(error);
  }
}

const decode = (message: string): string => new TextDecoder().decode(base64.decode(message));
