import type { AccountsControllerActions } from '@nembra/accounts-controller';
import type { ApprovalControllerActions } from '@nembra/approval-controller';
import type {
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  EventsOf,
  Messenger,
  TraceSpan,
} from '@nembra/controller-host';
import type { KeyringControllerActions, TypedMessageVersion } from '@nembra/keyring-controller';
import type { LoggingControllerActions } from '@nembra/logging-controller';
import type { NetworkControllerActions } from '@nembra/network-controller';
import type { ApprovalType, Hex, Json } from '@nembra/primitives';
import type { VantroPermissionsControllerActions } from '@nembra/vantro-permissions-controller';

/** The requesting page. */
export type PageMeta = {
  url?: string;
  title?: string;
  icon?: string;
  channelId?: string;
  analytics?: Record<string, Json>;
};

export type SignInSite = { scheme?: string; domain: string };

/** The fields of a sign-in message (EIP-4361). Times are unchanged strings. */
export type SignInMessage = SignInSite & {
  address: string;
  statement?: string;
  uri: string;
  version: string;
  chainId: number;
  nonce: string;
  issuedAt: string;
  expirationTime?: string;
  notBefore?: string;
  requestId?: string;
  resources: string[];
};

export type MessageParams<Data = unknown> = {
  from: string;
  data: Data;
  origin?: string;
  /** The id of the dapp's request. A dapp may reuse it, so nothing is stored under it. */
  requestId?: string | number;
  meta?: PageMeta;
};

/** Typed data of version 1. */
export type TypedDataField = { name: string; type: string; value: Json };

/** Typed data of versions 3 and 4 (EIP-712). */
export type TypedData = {
  types: Record<string, { name: string; type: string }[]>;
  primaryType: string;
  domain: Record<string, Json>;
  message: Record<string, Json>;
};

/**
 * The value of a typed-data field: a string, a decimal number as a string, a boolean, or a tree for a struct (by
 * field name) or a list (by index). Undefined for a missing struct.
 */
export type ValueEntry = { type: string; value: string | boolean | ValueTree | undefined };
export type ValueTree = { [name: string]: ValueEntry };

export const DecodingDataChangeType = {
  Approve: 'APPROVE',
  Revoke: 'REVOKE_APPROVE',
  Transfer: 'TRANSFER',
  Receive: 'RECEIVE',
  Listing: 'LISTING',
  Bidding: 'BIDDING',
} as const;
export type DecodingDataChangeType = (typeof DecodingDataChangeType)[keyof typeof DecodingDataChangeType];

/** One predicted effect of a signature, from the decoding service. */
export type DecodedStateChange = {
  changeType: DecodingDataChangeType;
  /** `NONE` is the network's coin. */
  assetType: 'ERC20' | 'ERC721' | 'ERC1155' | 'NONE';
  /** In smallest units, as a decimal string. */
  amount: string;
  contractAddress?: Hex;
  tokenID?: string;
  /** The other party, such as a spender. */
  address?: Hex;
};

/** The service's response, or the reason why there is none. */
export type DecodingData = { stateChanges?: DecodedStateChange[]; error?: { type: string; message: string } };

type Decoding = { decodingLoading?: boolean; decodingData?: DecodingData };

type Request = { id: string; chainId: Hex; networkClientId: string; time: number } & Pick<
  OriginalRequest,
  'securityAlertId'
>;

export type PersonalSignatureRequest = Request & {
  type: typeof ApprovalType.PersonalSign;
  /** `data` contains the bytes that are signed. */
  messageParams: MessageParams<Hex> & {
    /** Set only for a well-formed sign-in. */
    siwe?: SignInMessage;
    /** The sites at which the message might sign in, even if it is malformed. */
    signInSites: SignInSite[];
  };
};

export type TypedSignatureRequest = Request &
  Decoding & { type: typeof ApprovalType.EthSignTypedData } & (
    | { version: 'V1'; messageParams: MessageParams<TypedDataField[]> }
    | { version: Exclude<TypedMessageVersion, 'V1'>; messageParams: MessageParams<TypedData> }
  );

export type SignatureRequest = PersonalSignatureRequest | TypedSignatureRequest;

/** The JSON-RPC request that asked for the signature. */
export type OriginalRequest = {
  id?: string | number;
  origin?: string;
  networkClientId?: string;
  /** The wallet's own id for the request's security check. */
  securityAlertId?: string;
};

export type SigningOptions = { traceContext?: TraceSpan };

export type SignatureControllerState = {
  /** Open requests, by the id of their approval. */
  signatureRequests: Record<string, SignatureRequest>;
};

export type SignatureControllerActions = ControllerGetStateAction<'SignatureController', SignatureControllerState>;
export type SignatureControllerEvents =
  | ControllerStateChangeEvent<'SignatureController', SignatureControllerState>
  | EventsOf<'SignatureController', { signed: [request: SignatureRequest, signature: string] }>;

export type SignatureControllerMessenger = Messenger<
  'SignatureController',
  | SignatureControllerActions
  | AccountsControllerActions
  | ApprovalControllerActions
  | KeyringControllerActions
  | LoggingControllerActions
  | NetworkControllerActions
  | VantroPermissionsControllerActions,
  SignatureControllerEvents
>;
