/*
 * Decides whether a pay service may use a contract on a chain, from a JSON build setting that is
 * parsed on the first call and then kept for later calls.
 */
import { type Hex, isSameHex } from '@nembra/primitives';
import type { PayServiceName } from '@nembra/transaction-pay-controller';
import { buildSettings } from '~/platform/build-settings';
import { type Deployment, listContractsByChain } from './deployments';

type Contracts = Readonly<Record<Hex, readonly Hex[]>>;

let allowedContracts: Partial<Record<string, Contracts>> | undefined;

/** Whether the build settings allow a service to have this contract called or approved. */
export function isAllowedPayContract(service: PayServiceName, chainId: Hex, address: Hex): boolean {
  // If parsing throws, nothing is stored, so the next call parses again.
  allowedContracts ??= Object.fromEntries(
    Object.entries(JSON.parse(buildSettings.payDeployments) as Record<string, Deployment[]>).map(
      ([name, deployments]) => [name, listContractsByChain(deployments)],
    ),
  );
  // A service or chain without an entry yields false.
  return allowedContracts[service]?.[chainId]?.some((contract) => isSameHex(contract, address)) ?? false;
}
