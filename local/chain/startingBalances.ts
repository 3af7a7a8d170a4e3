import { parseEther } from 'viem/utils';
import { testWallets } from '../wallets';
import { BANK } from './tokens';

const [funded] = testWallets.funded.addresses;

/** The initial wei of addresses on every chain, by address in lower case. All others have none. */
export const startingBalances: ReadonlyMap<string, bigint> = new Map([
  ...testWallets.manyAccounts.addresses.map((address) => [address.toLowerCase(), parseEther('10000')] as const),
  [funded.toLowerCase(), parseEther('100')],
  [BANK, parseEther('1000000000')],
]);
