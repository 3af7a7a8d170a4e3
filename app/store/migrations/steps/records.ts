/*
 * Brings stored transactions, contacts and NFTs into a uniform shape and drops entries that cannot
 * be completed. Each step rebuilds its lists and assigns them to the controller. For NFTs,
 * fileByOwner handles the nesting by owner and chain, while the function passed to it completes or
 * rejects one item, mostly by way of toIdentity.
 */
import { toMetadata } from '@nembra/nft-controller';
import { isHex, isRecord } from '@nembra/primitives';
import { recordAt, recordsOf, type StepContext, type Stored } from './defineMigration';
import { toHexChainId } from './hexChainIds';
import { findSelectedAddress, findSelectedChainId } from './tokens';

/**
 * Adds the chain id to transactions, of which the first versions stored only the network. Unusable ones are removed.
 */
export function completeTransactions({ bg }: StepContext): void {
  const controller = recordAt(bg, 'TransactionController');
  if (!controller) return;
  // Returning an empty array drops an entry and a one-element array keeps it. The result is a
  // plain array even if the stored value was keyed.
  controller.transactions = recordsOf(controller.transactions).flatMap(([, transaction]) => {
    const { id, status, txParams, networkID } = transaction;
    // The network id stands in for a missing chain id. Example: networkID '1' gives '0x1', while
    // text that is not a number stays as it is and fails the hex check.
    const chainId = toHexChainId(transaction.chainId ?? networkID);
    const isWhole = isHex(chainId) && isRecord(txParams) && [id, status].every((text) => typeof text === 'string');
    return isWhole ? [{ ...transaction, chainId }] : [];
  });
}

/** Removes invalid contacts, which would break every screen that shows an address. */
export function keepOnlyContacts({ bg }: StepContext): void {
  const controller = recordAt(bg, 'AddressBookController');
  if (!controller) return;
  // The filtering comes from passing both levels through recordsOf. A chain left without contacts
  // keeps its key with an empty object.
  const chains = recordsOf(controller.addressBook).map(([chainId, contacts]) => [
    chainId,
    Object.fromEntries(recordsOf(contacts)),
  ]);
  controller.addressBook = Object.fromEntries(chains);
}

/** Stores NFTs under their owners' addresses in lower case, and adds chain and standard to each. */
export function completeNfts({ root, bg }: StepContext): void {
  const collectibles = recordAt(root, 'collectibles');
  if (collectibles) collectibles.favorites = fileByOwner(collectibles.favorites, toFavorite);
  const controller = recordAt(bg, 'NftController');
  if (!controller) return;
  const owner = findSelectedAddress(bg)?.toLowerCase();
  const selectedChainId = findSelectedChainId(bg);
  controller.allNfts = fileByOwner(controller.allNfts, completeNft);
  controller.allNftContracts = fileByOwner(controller.allNftContracts, completeContract);
  // Ignored NFTs are one flat list without owner or chain keys, so the selected account and chain
  // fill the gaps. The order of the spreads lets a stored owner win over the selected one, while
  // the normalized identity wins over the stored fields.
  controller.ignoredNfts = recordsOf(controller.ignoredNfts).flatMap(([, nft]) => {
    const identity = toIdentity(nft, toHexChainId(nft.chainId ?? selectedChainId));
    return identity ? [{ owner, ...nft, ...identity }] : [];
  });
}

/**
 * Keys that become equal have their lists joined. Example: '0xAB' with { '1': [a] } and '0xab'
 * with { '0x1': [b] } become { '0xab': { '0x1': [a, b] } }. Chains whose key cannot be made hex
 * are left out.
 */
function fileByOwner(lists: unknown, complete: (item: Stored, chainId: string) => Stored | undefined) {
  const filed: Record<string, Record<string, unknown[]>> = {};
  for (const [address, byChain] of recordsOf(lists)) {
    const owner = address.toLowerCase();
    for (const [key, list] of Object.entries(byChain)) {
      const chainId = toHexChainId(key);
      if (!isHex(chainId)) continue;
      const items = recordsOf(list).flatMap(([, item]) => complete(item, chainId) ?? []);
      filed[owner] = { ...filed[owner], [chainId]: [...(filed[owner]?.[chainId] ?? []), ...items] };
    }
  }
  return filed;
}

/**
 * For the older format the NFT is built anew: apart from what toMetadata returns, only the
 * identity, the standard and a boolean isCurrentlyOwned survive.
 */
function completeNft(nft: Stored, chainId: string): Stored | undefined {
  const identity = toIdentity(nft, chainId);
  // An NFT with a hex chain id already has the present format.
  if (!identity || isHex(nft.chainId)) return identity && { ...nft, ...identity };
  const { isCurrentlyOwned, standard } = nft;
  return {
    // The old metadata was stored unchecked, so parse it.
    ...toMetadata(nft),
    ...identity,
    standard: standard === 'ERC1155' ? standard : 'ERC721',
    ...(typeof isCurrentlyOwned === 'boolean' && { isCurrentlyOwned }),
  };
}

const completeContract = ({ address, ...contract }: Stored): Stored | undefined =>
  typeof address === 'string' ? { ...contract, address: address.toLowerCase() } : undefined;

function toFavorite(nft: Stored, chainId: string): Stored | undefined {
  const { address, tokenId } = toIdentity(nft, chainId) ?? {};
  return address ? { address, tokenId } : undefined;
}

/**
 * The token id must be digits only once it is text: 7 becomes '7', but a number as large as 1e21
 * turns into '1e+21' and is refused. Callers treat undefined as a reason to drop the item.
 */
function toIdentity({ address, tokenId }: Stored, chainId: unknown): Stored | undefined {
  const id = String(tokenId);
  if (typeof address !== 'string' || !/^\d+$/.test(id) || !isHex(chainId)) return undefined;
  return { address: address.toLowerCase(), tokenId: id, chainId };
}
