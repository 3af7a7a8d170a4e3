import { type Hex, toHex } from '@nembra/primitives';

/** Contracts that have the same addresses on several chains, in the format of the build settings. */
export type Deployment = { chainIds: number[]; contracts: Hex[] };

export const listContractsByChain = (deployments: readonly Deployment[]): Readonly<Record<Hex, readonly Hex[]>> =>
  Object.fromEntries(
    deployments.flatMap(({ chainIds, contracts }) => chainIds.map((chainId) => [toHex(chainId), contracts])),
  );
