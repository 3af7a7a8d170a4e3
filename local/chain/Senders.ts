import type { Address, Hex, SignedAuthorization } from 'viem';
import { parseEther } from 'viem/utils';
import type { LocalChain } from './connectToChain';
import { accountOf } from './keys';

export type Sending = {
  to: Address;
  data?: Hex;
  value?: bigint;
  gas?: bigint;
  authorizationList?: SignedAuthorization[];
};

const FUNDS = parseEther('1000000');

/** Sends transactions of the stand-ins' accounts. Each account gets coins before its first one on a chain. */
export class Senders {
  readonly #turns = new Map<string, Promise<unknown>>();

  send(name: string, chain: LocalChain, sending: Sending): Promise<Hex> {
    const account = accountOf(name);
    const place = `${chain.chain.id}/${name}`;
    // Send one after another: in parallel, two would take the same nonce.
    const sent = (this.#turns.get(place) ?? Promise.resolve()).then(async () => {
      const { address } = account;
      if ((await chain.getTransactionCount({ address, blockTag: 'pending' })) === 0) {
        await chain.setBalance({ address, value: FUNDS });
      }
      return chain.sendTransaction({ account, ...sending });
    });
    this.#turns.set(
      place,
      sent.catch(() => {}),
    );
    return sent;
  }
}
