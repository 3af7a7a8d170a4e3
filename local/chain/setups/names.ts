/*
 * Places one names contract at the registry's address, stores each page name with its owner and
 * content hash, and then sets the reverse names of two accounts.
 */
import { namehash } from 'viem/ens';
import type { FreshChain } from '../FreshChain';
import { accountOf } from '../keys';
import { pageNames } from '../pageNames';

/** The address of the ENS registry on real networks. */
const REGISTRY = '0x00000000000C2E074eC69A0dFb2997BA6C7d2e1e';

export async function lay(chain: FreshChain): Promise<void> {
  const { encode } = await import('@ensdomains/content-hash');
  const names = { contract: 'names/Names', address: REGISTRY } as const;
  await chain.place(names);
  for (const [name, { codec, id }] of Object.entries(pageNames)) {
    // The encoder returns hex without a prefix, so 0x is added here.
    const args = [namehash(name), accountOf(name).address, `0x${encode(codec, id)}`];
    await chain.write({ ...names, functionName: 'set', args });
  }
  // "impostor" claims the name of another address.
  for (const owner of ['lighthouse.eth', 'impostor']) {
    // A reverse node is hashed from the address in lower case without 0x, in the form
    // "ab12….addr.reverse".
    const node = namehash(`${accountOf(owner).address.slice(2).toLowerCase()}.addr.reverse`);
    await chain.write({ ...names, functionName: 'setName', args: [node, 'lighthouse.eth'] });
  }
}
