import { payElsewhere } from './chain/payElsewhere';
import { payOnEthereum } from './chain/payOnEthereum';
import { payOnPerps } from './chain/payOnPerps';
import { payOnVornChain } from './chain/payOnVornChain';
import { RequestError } from './http';

/** Pays an address of its kind and gives what it paid, in words; gives nothing for another kind of address. */
export type Payer = (account: { worldUrl: string; address: string }) => Promise<string | undefined>;

/** Who pays at `npm run fund`. */
const payers: Payer[] = [payOnEthereum, payOnVornChain, payOnPerps, payElsewhere];

/** Gives an account its first money, and says what that was. */
export async function fundAccount(account: Parameters<Payer>[0]): Promise<string> {
  const paid = (await Promise.all(payers.map((pay) => pay(account)))).filter(Boolean);
  if (paid.length === 0) throw new RequestError(400, 'Name the address that the wallet shows under "Add funds".');
  return paid.join('; ');
}
