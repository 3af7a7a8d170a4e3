import type { Address } from 'viem';
import { readContract } from '../contracts';
import type { FreshChain } from '../FreshChain';
import { localAddress } from '../keys';
import { DELEGATION_MANAGER } from '../tokens';

const ENFORCERS = [
  'ExactExecutionEnforcer',
  'ExactExecutionBatchEnforcer',
  'SpecificActionERC20TransferBatchEnforcer',
  'LimitedCallsEnforcer',
  'TimestampEnforcer',
  'RedeemerEnforcer',
  'AllowedTargetsEnforcer',
  'AllowedCalldataEnforcer',
  'ValueLteEnforcer',
] as const;

/**
 * The delegation framework, with the same addresses on every local chain. The wallet reads them from a build setting.
 */
export const delegationEnvironment = {
  DelegationManager: DELEGATION_MANAGER as Address,
  caveatEnforcers: Object.fromEntries(ENFORCERS.map((name) => [name, localAddress(name)])) as Record<
    (typeof ENFORCERS)[number],
    Address
  >,
};

/** Places the contracts, none of which has a constructor. */
export async function lay(chain: FreshChain): Promise<void> {
  const contracts = { DelegationManager: DELEGATION_MANAGER, ...delegationEnvironment.caveatEnforcers };
  await Promise.all(
    Object.entries(contracts).map(async ([name, address]) => {
      const { deployedBytecode } = await readContract(`delegation/${name}`);
      await chain.rpc('anvil_setCode', [address, deployedBytecode]);
    }),
  );
}
