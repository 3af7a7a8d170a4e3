import { CHAIN_IDS, type Hex, isSameAddress } from '@nembra/primitives';
import { withApprovalAmount } from '@nembra/transaction-controller';
import type { EvmTransactionData } from '../schemas';

const ETH_USDT_ADDRESS = '0xdac17f958d2ee523a2206206994597c13d831ec7';

/** USDT on Ethereum cannot change an allowance that is not zero: it has to be reset first. */
export const isEthUsdt = (chainId: string, address: string): boolean =>
  chainId === CHAIN_IDS.MAINNET && isSameAddress(address, ETH_USDT_ADDRESS);

/** The call that resets the allowance of an approval's spender. */
export const getEthUsdtResetData = ({ data }: Pick<EvmTransactionData, 'data'>): Hex => withApprovalAmount(data, 0n);
