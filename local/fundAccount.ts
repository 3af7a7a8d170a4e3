import { payElsewhere } from './chain/payElsewhere';
import { payOnEthereum } from './chain/payOnEthereum';
import { payOnPerps } from './chain/payOnPerps';
import { payOnVornChain } from './chain/payOnVornChain';
import { RequestError } from './http';

/** Funds an address and returns a description of the payment; undefined for an address of another kind. */
export type Payer = (account: { worldUrl: string; address: string }) => Promise<string | undefined>;

/** The payers of `npm run fund`. */
const payers: Payer[] = [payOnEthereum, payOnVornChain, payOnPerps, payElsewhere];

/** Funds an account and describes what it received. */
export async function fundAccount(account: Parameters<Payer>[0]): Promise<string> {
  const paid = (await Promise.all(payers.map((pay) => pay(account)))).filter(Boolean);
  if (paid.length === 0) throw new RequestError(400, 'Give the address that the wallet shows under "Receive".');
  return paid.join('; ');
}
