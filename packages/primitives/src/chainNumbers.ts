import { BtcScope, SolScope, TrxScope, XlmScope } from './accounts';
import type { CaipChainId } from './caip';

/** The numbers of non-EVM chains at back ends that identify chains by number. */
export const NON_EVM_CHAIN_NUMBERS: Readonly<Record<CaipChainId, number>> = {
  [BtcScope.Mainnet]: 20_000_000_000_001,
  [SolScope.Mainnet]: 1_151_111_081_099_710,
  [TrxScope.Mainnet]: 728_126_428,
  [XlmScope.Pubnet]: 20_000_000_000_148,
};

const CHAINS = new Map(
  Object.entries(NON_EVM_CHAIN_NUMBERS).map(([chainId, number]) => [String(number), chainId as CaipChainId]),
);

export function findNonEvmChain(chainNumber: string | number): CaipChainId | undefined {
  return CHAINS.get(String(chainNumber));
}
