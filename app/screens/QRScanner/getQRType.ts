import { resemblesAddress } from '@nembra/primitives';
import { isMwpDeeplink, PROTOCOLS, QX_SDK_DEEPLINK, QX_WALLETCONNECT_DEEPLINK } from '~/constants/deeplinks';
import { RouteNames, type ScannedData } from '~/navigation/routes';
import { failedSeedPhraseRequirements, isValidMnemonic } from '~/util/mnemonic';
import { getURLProtocol } from '~/util/urls';

export const QRType = {
  SEED_PHRASE: 'seed phrase',
  PRIVATE_KEY: 'private key',
  SEND_FLOW: 'send flow',
  WALLET_CONNECT: 'wallet connect',
  DEEPLINK: 'deeplink',
  URL: 'url',
} as const;
export type QRType = (typeof QRType)[keyof typeof QRType];

const ASK_FOR_ADDRESSES: readonly unknown[] = [RouteNames.SEND_FLOW.SEND_TO, RouteNames.SETTINGS.CONTACT_FORM];
const WEB_PROTOCOLS: readonly unknown[] = [PROTOCOLS.HTTP, PROTOCOLS.HTTPS, PROTOCOLS.DAPP];

/** The type of a scanned code, judged by its text alone. Anything that could be a secret is treated as one. */
export function getQRType(content: string, origin?: string, data: ScannedData = {}): QRType {
  if (data.seed || (!failedSeedPhraseRequirements(content) && isValidMnemonic(content))) return QRType.SEED_PHRASE;
  if (data.private_key || content.length === 64 || (/^0x/i.test(content) && content.length === 66)) {
    return QRType.PRIVATE_KEY;
  }
  if (ASK_FOR_ADDRESSES.includes(origin) || data.action === 'send-eth' || isPayment(content)) return QRType.SEND_FLOW;
  if (data.walletConnectURI || content.startsWith(QX_WALLETCONNECT_DEEPLINK) || content.includes('wc:')) {
    return QRType.WALLET_CONNECT;
  }
  if (content.startsWith(QX_SDK_DEEPLINK) || content.includes('nembra-sync:') || isMwpDeeplink(content)) {
    return QRType.DEEPLINK;
  }
  return WEB_PROTOCOLS.includes(getURLProtocol(content)) ? QRType.URL : QRType.DEEPLINK;
}

function isPayment(content: string): boolean {
  return (content.startsWith('0x') && resemblesAddress(content)) || content.includes(`${PROTOCOLS.ETHEREUM}:`);
}
