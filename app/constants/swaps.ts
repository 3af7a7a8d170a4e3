/*
 * Holds the modes of the swap screens and answers which contracts a swap may call. Both exported
 * lookups go through `getContractsOf`, which normalises the chain id and reads the table that
 * `getAllowedSwapsContracts` parses once from the build settings.
 */
import { formatChainIdToHex, type Hex, isSameAddress } from '@nembra/primitives';
import { buildSettings } from '~/platform/build-settings';
import { type Deployment, listContractsByChain } from './deployments';

export const BridgeViewMode = { Swap: 'Swap', Bridge: 'Bridge', Unified: 'Unified' } as const;
export type BridgeViewMode = (typeof BridgeViewMode)[keyof typeof BridgeViewMode];

export const TokenSelectorType = { Source: 'source', Dest: 'dest' } as const;
export type TokenSelectorType = (typeof TokenSelectorType)[keyof typeof TokenSelectorType];

let allowedContracts: Readonly<Record<Hex, readonly Hex[]>> | undefined;

/** The contracts that a swap may call on each chain. The first one is the swap contract. */
export function getAllowedSwapsContracts(): Readonly<Record<Hex, readonly Hex[]>> {
  allowedContracts ??= listContractsByChain(JSON.parse(buildSettings.swapsDeployments) as Deployment[]);
  return allowedContracts;
}

/**
 * Relies on the order of the chain's list, and gives undefined for a chain without contracts.
 */
export function getSwapsContractAddress(chainId: string): Hex | undefined {
  return getContractsOf(chainId)[0];
}

/**
 * Accepts a match anywhere in the chain's list, not only the first contract. A missing or empty
 * address is rejected before the comparison.
 */
export function isValidSwapsContractAddress(chainId: string, address: string | undefined): boolean {
  return !!address && getContractsOf(chainId).some((contract) => isSameAddress(contract, address));
}

function getContractsOf(chainId: string): readonly Hex[] {
  return getAllowedSwapsContracts()[formatChainIdToHex(chainId)] ?? [];
}
