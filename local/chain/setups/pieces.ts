import { testWallets } from '../../wallets';
import { collections } from '../collections';
import type { FreshChain } from '../FreshChain';
import { pieces } from '../pieces';

export async function lay(chain: FreshChain): Promise<void> {
  const laid = Object.values(collections).filter(({ chainId }) => chainId === chain.chainId);
  for (const { contract, address, name, symbol } of laid) {
    await chain.place({ contract, address, args: symbol ? [name, symbol] : [name] });
  }
  const [to] = testWallets.funded.addresses;
  for (const { in: place, id, copies, uri } of pieces) {
    const { chainId, contract, address } = collections[place];
    const args = copies ? [to, id, copies, uri] : [to, id, uri];
    if (chainId === chain.chainId) await chain.write({ contract, address, functionName: 'mint', args });
  }
}
