/*
 * Places the four contracts of the money account and gives the vault its balance.
 */
import type { FreshChain } from '../FreshChain';
import { kusd, moneyContracts } from '../moneyPlaces';

export async function lay(chain: FreshChain): Promise<void> {
  const { accountant, lens, teller, vault } = moneyContracts;
  // Vault and teller each take the other's address. That works in this order because the addresses
  // are fixed beforehand in moneyContracts.
  await chain.place({ contract: 'money/MoneyVault', address: vault, args: [teller] });
  await chain.place({ contract: 'money/MoneyAccountant', address: accountant, args: [kusd.address] });
  await chain.place({ contract: 'money/MoneyTeller', address: teller, args: [vault, accountant] });
  await chain.place({ contract: 'money/MoneyLens', address: lens });
  // The vault pays interest from this balance.
  await chain.mint({ token: kusd, to: vault, amount: '1000000' });
}
