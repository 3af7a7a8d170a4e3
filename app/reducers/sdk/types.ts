/** What an app says of itself. Anybody can say anything. */
export type OriginatorInfo = {
  url: string;
  title: string;
  platform: string;
  dappId: string;
  icon?: string;
  source?: string;
  apiVersion?: string;
  /** Joins the events of one session. */
  anonId?: string;
};

/** An app of the first version that is connected over the relay. Its keys are elsewhere. */
export type ConnectionProps = {
  /** The channel's, which also holds the permission. */
  id: string;
  /** One of `BuildConstants.DEEPLINKS`. */
  origin: string;
  /** Until when it is approved, in milliseconds; 0 if it has to ask again. */
  lastAuthorized?: number;
  otherPublicKey: string;
  relayPersistence?: boolean;
  protocolVersion?: number;
  originatorInfo?: OriginatorInfo;
  connected?: boolean;
  connectedAt?: number;
  validUntil: number;
};

/** An app on this phone that speaks to the wallet by links. */
export type DappConnection = {
  id: string;
  lastAuthorized: number;
  origin: string;
  originatorInfo: OriginatorInfo;
  otherPublicKey: string;
  validUntil: number;
  /** Under which the app takes its answers. */
  scheme: string;
};

export type SDKState = {
  connections: Readonly<Record<string, ConnectionProps>>;
  /** By the channel's origin, until when it is approved. */
  approvedHosts: Readonly<Record<string, number>>;
  dappConnections: Readonly<Record<string, DappConnection>>;
};
