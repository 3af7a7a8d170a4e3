import { parseEther } from 'viem/utils';
import { testWallets } from '../wallets';
import { BANK } from './tokens';

const [funded] = testWallets.funded.addresses;

/** The wei that addresses have on every chain before its first transaction; all others have none. In lower case. */
export const startingBalances: ReadonlyMap<string, bigint> = new Map([
  ...testWallets.manyAccounts.addresses.map((address) => [address.toLowerCase(), parseEther('10000')] as const),
  [funded.toLowerCase(), parseEther('100')],
  [BANK, parseEther('1000000000')],
]);
