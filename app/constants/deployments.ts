import { type Hex, toHex } from '@nembra/primitives';

/** Contracts that lie at the same addresses on several chains, as the settings of a build name them. */
export type Deployment = { chainIds: number[]; contracts: Hex[] };

export const listContractsByChain = (deployments: readonly Deployment[]): Readonly<Record<Hex, readonly Hex[]>> =>
  Object.fromEntries(
    deployments.flatMap(({ chainIds, contracts }) => chainIds.map((chainId) => [toHex(chainId), contracts])),
  );
