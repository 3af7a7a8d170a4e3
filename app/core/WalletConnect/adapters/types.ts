import type { CaipChainId, Json } from '@nembra/primitives';

export type AdapterRequest = {
  /** The wallet's own id for it. */
  key?: string;
  /** Hears which Moxel serves the request. */
  claim?(moxelId: string): void;
  origin: string;
  originMetadata?: Json;
  connectedAddresses: string[];
  scope: CaipChainId;
  requestId: number;
  method: string;
  params?: unknown;
};

/** Serves one kind of chain that is not Ethereum's. */
export type ChainAdapter = {
  /** Such as "tron". */
  namespace: string;
  methods: readonly string[];
  /** After these the user goes back to the dapp. */
  redirectMethods: readonly string[];
  /** Some dapps write the chain's id in a way of their own. */
  normalizeCaipChainIdInbound?(caipChainId: string): string;
  handleRequest(request: AdapterRequest): Promise<unknown>;
};
