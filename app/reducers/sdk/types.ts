/** An app's description of itself. It is not verified. */
export type OriginatorInfo = {
  url: string;
  title: string;
  platform: string;
  dappId: string;
  icon?: string;
  source?: string;
  apiVersion?: string;
  /** Identifies the events of one session in analytics. */
  anonId?: string;
};

/** An app that is connected over the relay with version 1 of the protocol. Its keys are stored elsewhere. */
export type ConnectionProps = {
  /** The channel id, which is also the subject of its permissions. */
  id: string;
  /** One of `BuildConstants.DEEPLINKS`. */
  origin: string;
  /** The end of its approval, in milliseconds since the epoch; 0 if it has to ask again. */
  lastAuthorized?: number;
  otherPublicKey: string;
  relayPersistence?: boolean;
  protocolVersion?: number;
  originatorInfo?: OriginatorInfo;
  connected?: boolean;
  connectedAt?: number;
  validUntil: number;
};

/** An app on this phone that communicates with the wallet by links. */
export type DappConnection = {
  id: string;
  lastAuthorized: number;
  origin: string;
  originatorInfo: OriginatorInfo;
  otherPublicKey: string;
  validUntil: number;
  /** The URL scheme with which the app receives responses. */
  scheme: string;
};

export type SDKState = {
  connections: Readonly<Record<string, ConnectionProps>>;
  /** The end of each approval, by the channel's origin. */
  approvedHosts: Readonly<Record<string, number>>;
  dappConnections: Readonly<Record<string, DappConnection>>;
};
