import { parseEther } from 'viem/utils';
import { testWallets } from '../wallets';
import { BANK } from './tokens';
import { VORN_CHAIN_ID } from './vornTokens';

export const MAIN_CHAIN_ID = 1;

const [funded] = testWallets.funded.addresses;

/** The wei that addresses have on every chain before its first transaction; all others have none. In lower case. */
export const startingBalances: ReadonlyMap<string, bigint> = new Map([
  ...testWallets.manyAccounts.addresses.map((address) => [address.toLowerCase(), parseEther('10000')] as const),
  [funded.toLowerCase(), parseEther('100')],
  [BANK, parseEther('1000000000')],
]);

/** Whether a chain begins without tokens and transactions, at least for this account: the balances are then all there is. */
export function beginsBlank(chainId: number, account?: string): boolean {
  // There the bank has created tokens, and its tips went to the zero address.
  if (chainId === VORN_CHAIN_ID) return account !== undefined && account !== BANK && BigInt(account) !== 0n;
  return chainId !== MAIN_CHAIN_ID;
}
