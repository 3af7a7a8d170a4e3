/*
 * Places this chain's NFT collections and, on chain 1 only, mints the pieces to the funded
 * wallet's first address. The collections come first because the mints call them.
 */
import { testWallets } from '../../wallets';
import type { FreshChain } from '../FreshChain';
import { pieces, toMint } from '../pieces';
import { collections } from '../pieces/collections';

export async function lay(chain: FreshChain): Promise<void> {
  const laid = Object.values(collections).filter(({ chainId }) => chainId === chain.chainId);
  for (const { contract, address, name, symbol } of laid) {
    // An Edition has no symbol, so its constructor gets the name alone.
    await chain.place({ contract, address, args: symbol ? [name, symbol] : [name] });
  }
  if (chain.chainId !== 1) return;
  const [to] = testWallets.funded.addresses;
  for (const piece of pieces.filter((one) => collections[one.in].chainId === 1)) {
    await chain.write({ ...toMint(piece, to), contract: collections[piece.in].contract });
  }
}
