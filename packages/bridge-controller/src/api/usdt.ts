import { CHAIN_IDS, type Hex, isSameAddress } from '@nembra/primitives';
import { withApprovalAmount } from '@nembra/transaction-controller';
import type { EvmTransactionData } from '../schemas';

const ETH_USDT_ADDRESS = '0xdac17f958d2ee523a2206206994597c13d831ec7';

/** USDT on Ethereum changes no allowance that is not zero: the old one has to be taken back first. */
export const isEthUsdt = (chainId: string, address: string): boolean =>
  chainId === CHAIN_IDS.MAINNET && isSameAddress(address, ETH_USDT_ADDRESS);

/** Takes back what the spender of an approval was allowed before. */
export const getEthUsdtResetData = ({ data }: Pick<EvmTransactionData, 'data'>): Hex => withApprovalAmount(data, 0n);
