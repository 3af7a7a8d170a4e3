/*
 * Creates the staking vault at its fixed address and then sets its coin balance.
 */
import { toHex } from 'viem/utils';
import type { FreshChain } from '../FreshChain';
import { stakingVault } from '../stakingPlaces';

export async function lay(chain: FreshChain): Promise<void> {
  await chain.place({ contract: 'staking/StakingVault', address: stakingVault });
  // 10^22 wei is 10,000 ether.
  await chain.rpc('anvil_setBalance', [stakingVault, toHex(10n ** 22n)]);
}
