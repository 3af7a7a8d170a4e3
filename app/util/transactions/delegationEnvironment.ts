import type { DelegationEnvironment } from '@nembra/delegation-controller';
import { AddressSchema } from '@nembra/primitives';
import * as v from 'valibot';
import { buildSettings } from '~/platform/build-settings';

const DeploymentsSchema = v.array(
  v.object({
    chainIds: v.array(v.number()),
    DelegationManager: AddressSchema,
    caveatEnforcers: v.record(v.string(), AddressSchema),
  }),
);

let deployments: v.InferOutput<typeof DeploymentsSchema> | undefined;

/** The delegation framework's contract addresses on a chain; undefined if it is not deployed there. */
export function findDelegationEnvironment(chainId: number): DelegationEnvironment | undefined {
  deployments ??= v.parse(DeploymentsSchema, JSON.parse(buildSettings.delegationDeployments));
  const deployment = deployments.find(({ chainIds }) => chainIds.includes(chainId));
  return deployment as DelegationEnvironment | undefined;
}

export function getDeleVantroEnvironment(chainId: number): DelegationEnvironment {
  const environment = findDelegationEnvironment(chainId);
  if (!environment) throw new Error(`No delegation contracts on chain ${chainId}`);
  return environment;
}
