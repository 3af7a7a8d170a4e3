import { isPairingTopic } from '~/util/isUUID';

export type WalletConnectUri = {
  protocol: string;
  topic: string;
  /** NaN if the text contains no version. */
  version: number;
  symKey?: string;
  relay: { protocol: string; data?: string };
  bridge?: string;
  key?: string;
  handshakeTopic?: string;
};

export function parseWalletConnectUri(text: string): WalletConnectUri {
  const uri = text.replace(/^wc:\/\//, 'wc:');
  const colon = uri.indexOf(':');
  const [path = '', ...query] = uri.slice(colon + 1).split('?');
  const [topic = '', version = ''] = path.split('@');
  const params = getAllUrlParams(`?${query.join('?')}`);
  const { symKey, bridge, key, handshakeTopic } = params;
  const relay = { protocol: params['relay-protocol'] ?? 'irn', data: params['relay-data'] };
  return {
    protocol: uri.slice(0, Math.max(colon, 0)),
    topic,
    version: Number.parseInt(version, 10),
    symKey,
    relay,
    bridge,
    key,
    handshakeTopic,
  };
}

/** Returns the parameters of an address without decoding them. If a name occurs twice, the last value is used. */
export function getAllUrlParams(url: string): Record<string, string | undefined> {
  const [, query = ''] = url.split('?');
  const pairs = query.split('&').map((piece) => piece.split('='));
  return Object.fromEntries(pairs.filter(([name]) => name).map(([name, value]) => [name, value]));
}

/**
 * Whether a text can start a pairing. The permission is stored under its topic, so a link with a free choice of topic
 * could take over another site's permission.
 */
export function isPairable({ version, topic, symKey }: WalletConnectUri): boolean {
  return version === 2 && isPairingTopic(topic) && /^[0-9a-f]{64}$/.test(symKey ?? '');
}
