import { deflateRawSync } from 'node:zlib';
import type { SessionRequest } from '@nembra/mobile-wallet-protocol';

export type RemoteDapp = { name: string; url: string; icon?: string };

type LinkOptions = { dapp: RemoteDapp; connectionType?: object; isCompressed?: boolean };

/** Makes the connection link of a dapp with the second version of the protocol, which is also its QR code. */
export function createConnectLink(
  sessionRequest: SessionRequest,
  { dapp, connectionType, isCompressed = true }: LinkOptions,
): string {
  const request = {
    sessionRequest,
    metadata: { dapp, sdk: { version: '1.0.0', platform: 'node' } },
    ...(connectionType && { connectionType }),
  };
  const text = JSON.stringify(request);
  const payload = isCompressed ? deflateRawSync(text).toString('base64') : text;
  return `nembra://connect/mwp?p=${encodeURIComponent(payload)}${isCompressed ? '&c=1' : ''}`;
}
