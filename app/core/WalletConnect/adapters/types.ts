import type { CaipChainId, Json } from '@nembra/primitives';

export type AdapterRequest = {
  /** The wallet's own id of the request. */
  key?: string;
  /** Called with the id of the Moxel that serves the request. */
  claim?(moxelId: string): void;
  origin: string;
  originMetadata?: Json;
  connectedAddresses: string[];
  scope: CaipChainId;
  requestId: number;
  method: string;
  params?: unknown;
};

/** Serves one kind of non-EVM chain. */
export type ChainAdapter = {
  /** For example "tron". */
  namespace: string;
  methods: readonly string[];
  /** After an answer to one of these methods, the user returns to the dapp. */
  redirectMethods: readonly string[];
  /** Converts a chain id that some dapps write differently. */
  normalizeCaipChainIdInbound?(caipChainId: string): string;
  handleRequest(request: AdapterRequest): Promise<unknown>;
};
