import type { AccountsControllerActions } from '@nembra/accounts-controller';
import type { ApprovalControllerActions } from '@nembra/approval-controller';
import type {
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
  TraceSpan,
} from '@nembra/controller-host';
import type { KeyringControllerActions, TypedMessageVersion } from '@nembra/keyring-controller';
import type { LoggingControllerActions } from '@nembra/logging-controller';
import type { NetworkControllerActions } from '@nembra/network-controller';
import type { ApprovalType, Hex, Json } from '@nembra/primitives';
import type { VantroPermissionsControllerActions } from '@nembra/vantro-permissions-controller';

/** The page that asks. */
export type PageMeta = {
  url?: string;
  title?: string;
  icon?: string;
  channelId?: string;
  analytics?: Record<string, Json>;
};

export type SignInSite = { scheme?: string; domain: string };

/** The fields of a sign-in message (EIP-4361). Times stand as they were written. */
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
  /** The id of the page's request. A page may use it again, so nothing is kept under it. */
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
 * What a field of typed data holds: a text, a number in decimal digits, a yes or no, or a tree of its own for a record
 * (by field name) and a list (by position). Nothing for a record that was left out.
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

/** One thing that a signature would let happen, as the decoding service tells it. */
export type DecodedStateChange = {
  changeType: DecodingDataChangeType;
  /** `NONE` is the network's coin. */
  assetType: 'ERC20' | 'ERC721' | 'ERC1155' | 'NONE';
  /** In smallest units, as decimal text. */
  amount: string;
  contractAddress?: Hex;
  tokenID?: string;
  /** The other side, such as a spender. */
  address?: Hex;
};

/** The service's answer, or why there is none. */
export type DecodingData = { stateChanges?: DecodedStateChange[]; error?: { type: string; message: string } };

type Decoding = { decodingLoading?: boolean; decodingData?: DecodingData };

type Request = { id: string; chainId: Hex; networkClientId: string; time: number } & Pick<
  OriginalRequest,
  'securityAlertId'
>;

export type PersonalSignatureRequest = Request & {
  type: typeof ApprovalType.PersonalSign;
  /** Its data are the bytes that are signed. */
  messageParams: MessageParams<Hex> & {
    /** Only for a well-formed sign-in. */
    siwe?: SignInMessage;
    /** Where the message might sign in, well formed or not. */
    signInSites: SignInSite[];
  };
};

export type TypedSignatureRequest = Request &
  Decoding & { type: typeof ApprovalType.EthSignTypedData } & (
    | { version: 'V1'; messageParams: MessageParams<TypedDataField[]> }
    | { version: Exclude<TypedMessageVersion, 'V1'>; messageParams: MessageParams<TypedData> }
  );

export type SignatureRequest = PersonalSignatureRequest | TypedSignatureRequest;

/** The JSON-RPC request behind a signature. */
export type OriginalRequest = {
  id?: string | number;
  origin?: string;
  networkClientId?: string;
  /** The wallet's own key of the request's security verdict. */
  securityAlertId?: string;
};

export type SigningOptions = { traceContext?: TraceSpan };

export type SignatureControllerState = {
  /** What waits for its answer, by the id that its approval has too. */
  signatureRequests: Record<string, SignatureRequest>;
};

export type SignatureControllerActions = ControllerGetStateAction<'SignatureController', SignatureControllerState>;
export type SignatureControllerEvents = ControllerStateChangeEvent<'SignatureController', SignatureControllerState>;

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
