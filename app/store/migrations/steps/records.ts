import { toMetadata } from '@nembra/nft-controller';
import { isHex, isRecord } from '@nembra/primitives';
import { recordAt, recordsOf, type StepContext, type Stored } from './defineMigration';
import { toHexChainId } from './hexChainIds';
import { findSelectedAddress, findSelectedChainId } from './tokens';

/** The first versions named only the network of a payment. One that cannot be shown or followed goes. */
export function completeTransactions({ bg }: StepContext): void {
  const controller = recordAt(bg, 'TransactionController');
  if (!controller) return;
  controller.transactions = recordsOf(controller.transactions).flatMap(([, transaction]) => {
    const { id, status, txParams, networkID } = transaction;
    const chainId = toHexChainId(transaction.chainId ?? networkID);
    const isWhole = isHex(chainId) && isRecord(txParams) && [id, status].every((text) => typeof text === 'string');
    return isWhole ? [{ ...transaction, chainId }] : [];
  });
}

/** Pieces of collections lie under their owners' addresses in small letters, and each names its chain and standard. */
export function completeNfts({ bg }: StepContext): void {
  const controller = recordAt(bg, 'NftController');
  if (!controller) return;
  const owner = findSelectedAddress(bg)?.toLowerCase();
  const selectedChainId = findSelectedChainId(bg);
  controller.allNfts = fileByOwner(controller.allNfts, completeNft);
  controller.allNftContracts = fileByOwner(controller.allNftContracts, (contract) => contract);
  controller.ignoredNfts = recordsOf(controller.ignoredNfts).flatMap(([, nft]) => {
    const identity = toIdentity({ chainId: selectedChainId, ...nft });
    return identity ? [{ owner, ...nft, ...identity }] : [];
  });
}

function fileByOwner(lists: unknown, complete: (item: Stored) => Stored | undefined): Record<string, Stored> {
  const filed: Record<string, Record<string, unknown[]>> = {};
  for (const [address, byChain] of recordsOf(lists)) {
    const owner = address.toLowerCase();
    for (const [chainId, list] of Object.entries(byChain).filter(([key]) => isHex(key))) {
      const items = recordsOf(list).flatMap(([, item]) => {
        if (typeof item.address !== 'string') return [];
        return complete({ chainId, ...item, address: item.address.toLowerCase() }) ?? [];
      });
      filed[owner] = { ...filed[owner], [chainId]: [...(filed[owner]?.[chainId] ?? []), ...items] };
    }
  }
  return filed;
}

function completeNft(nft: Stored): Stored | undefined {
  const identity = toIdentity(nft);
  if (!identity || nft.standard === 'ERC721' || nft.standard === 'ERC1155') return identity && { ...nft, ...identity };
  const { isCurrentlyOwned } = nft;
  // What strangers told of it was kept as it came.
  const told = toMetadata(nft);
  return {
    ...told,
    ...identity,
    standard: 'ERC721',
    ...(typeof isCurrentlyOwned === 'boolean' && { isCurrentlyOwned }),
  };
}

function toIdentity({ address, tokenId, chainId }: Stored): Stored | undefined {
  const id = String(tokenId);
  if (typeof address !== 'string' || !/^\d+$/.test(id) || !isHex(chainId)) return undefined;
  return { address: address.toLowerCase(), tokenId: id, chainId };
}
