/*
 * Places the card contracts one after another: a balance scanner without constructor arguments,
 * then three spenders. The first two spenders share one account as their argument, and the last
 * has its own.
 */
import { cardContracts } from '../cardPlaces';
import type { FreshChain } from '../FreshChain';
import { accountOf } from '../keys';

export async function lay(chain: FreshChain): Promise<void> {
  const { scanner, global, us, immersve } = cardContracts;
  await chain.place({ contract: 'card/BalanceScanner', address: scanner });
  for (const address of [global, us]) {
    await chain.place({ contract: 'card/CardSpender', address, args: [accountOf('baanx').address] });
  }
  await chain.place({ contract: 'card/CardSpender', address: immersve, args: [accountOf('immersve').address] });
}
