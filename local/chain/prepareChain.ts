import { FreshChain } from './FreshChain';
import { setupsOf } from './startingState';

/** Sets up a new chain with the contracts and balances of all areas. */
export async function prepareChain({ url, chainId }: { url: string; chainId: number }): Promise<void> {
  const chain = new FreshChain(chainId, url);
  for (const { tokens = [], load } of setupsOf(chainId)) {
    for (const { contract = 'Token', address, name, symbol, decimals } of tokens) {
      await chain.place({ contract, address, args: [name, symbol, decimals] });
    }
    await (await load?.())?.lay(chain);
  }
}
