/*
 * Lists a fixed set of chain ids in a fixed order, with Sepolia placed after mainnet when
 * isProduction() is false.
 */
import type { Hex } from '@nembra/primitives';
import { NETWORKS_CHAIN_ID } from '~/constants/network';
import { isProduction } from '~/util/environment';

/** The chains on which a relay may publish transactions. */
export function getAllowedSmartTransactionsChainIds(): Hex[] {
  const { MAINNET, SEPOLIA, BASE, TIVRA_MAINNET, BSC, ARBITRUM, POLYGON, ROBINHOOD } = NETWORKS_CHAIN_ID;
  const testChains = isProduction() ? [] : [SEPOLIA];
  return [MAINNET, ...testChains, BASE, TIVRA_MAINNET, BSC, ARBITRUM, POLYGON, ROBINHOOD];
}
