/*
 * Answers which NFTs an account holds by replaying the transfers in the chain index, then adds
 * collection, bid and metadata from the local lists of pieces. A request mints the test pieces on
 * each asked chain first, reads the index after that, and cuts the joined result into pages. Media
 * is served from the same backend, at the addresses that `describe` writes into the metadata.
 */
import type { NftsPage } from '@nembra/nft-controller';
import { type IndexedTransaction, readChainIndex } from '../../chain/ChainIndex';
import { readContract } from '../../chain/contracts';
import { networks } from '../../chain/networks';
import { pieceDocuments, pieceMedia, pieces, toMint } from '../../chain/pieces';
import { collections } from '../../chain/pieces/collections';
import { BANK } from '../../chain/tokens';
import { html, page } from '../../html';
import { testWallets } from '../../wallets';
import { type Backend, notFound, type Surroundings } from '../backend';
import { endpoints, readList } from '../route';

/**
 * One entry of a page: `Extract` keeps the array form of the field, and `NonNullable` drops empty
 * entries.
 */
type Listed = NonNullable<Extract<NftsPage['nfts'], unknown[]>[number]>;

const PAGE_SIZE = 50;
const TYPES = { png: 'image/png', svg: 'image/svg+xml', webm: 'video/webm' };
/** The best bids for traded collections, in ether. */
const BIDS: Record<string, { collection: string; piece?: string }> = {
  [collections.horizons.address.toLowerCase()]: { collection: '0.42', piece: '0.5' },
  [collections.skies.address.toLowerCase()]: { collection: '1.2' },
};

/** The NFT API: ownership from the chains' events, with metadata and hosted media. */
export function createNfts(world: Surroundings) {
  // One promise for each chain id, so pieces are minted once however often the chain is read.
  const given = new Map<number, Promise<void>>();
  /**
   * Mints the ready wallet's NFTs on a further chain, when it is first read: minting at the start would start every
   * chain.
   */
  const giveAway = (chainId: number): Promise<void> => {
    const giving = given.get(chainId) ?? mintPieces(world, chainId);
    // Stored before minting ends, so a second request waits for the first and doesn't mint again.
    given.set(chainId, giving);
    return giving;
  };
  const normal = endpoints({
    async 'GET /accounts/:address/nfts'({ values: [address = ''], query }) {
      const chainIds = readList(query.chainIds).map(Number);
      // Chains that aren't in `networks` are left out without an error.
      const asked = networks.filter(({ chainId }) => chainIds.includes(chainId));
      // readOwned compares addresses as plain text, so the account must be in lowercase like those
      // in the index.
      const account = address.toLowerCase() as `0x${string}`;
      const owned = await Promise.all(
        asked.map(async ({ chainId }) => {
          // Must finish before the index is read, or the first answer would lack the new pieces.
          await giveAway(chainId);
          const { transactions } = await readChainIndex(world, { chainId, account });
          return readOwned(transactions, account).map((piece) => describe(world, chainId, piece));
        }),
      );
      const start = Number(query.cursor ?? 0);
      const nfts = owned.flat();
      // The cursor is an offset: 120 NFTs give the cursors "50", "100" and then null. Exactly 50
      // fit one page and give null at once.
      const isLast = start + PAGE_SIZE >= nfts.length;
      const body = { nfts: nfts.slice(start, start + PAGE_SIZE), cursor: isLast ? null : String(start + PAGE_SIZE) };
      return { body: body satisfies NftsPage };
    },
    'GET /media/:name'({ values: [name = ''] }) {
      // Looks at own keys only; a name such as `constructor` would otherwise find something on the
      // prototype.
      if (!Object.hasOwn(pieceMedia, name)) return notFound;
      const type = TYPES[name.split('.').at(-1) as keyof typeof TYPES];
      return { headers: type ? { 'content-type': type } : {}, body: pieceMedia[name as keyof typeof pieceMedia] };
    },
  });
  return {
    scenarios: {
      normal,
      empty: () => ({ body: { nfts: [], cursor: null } satisfies NftsPage }),
      wrong: () => ({ body: { nfts: [{ chainId: 'first', tokenId: 1.5 }], cursor: 7 } }),
    },
    pages: ({ path }) => page({ title: 'Marketplace', content: html`<p>Here ${path} would be for sale.</p>` }),
  } satisfies Backend;
}

async function mintPieces(world: Surroundings, chainId: number): Promise<void> {
  // Nothing is minted here for chain 1.
  if (chainId === 1) return;
  const chain = world.chain(chainId);
  const [to] = testWallets.funded.addresses;
  for (const piece of pieces.filter((one) => collections[one.in].chainId === chainId)) {
    const { abi } = await readContract(collections[piece.in].contract);
    await chain.writeContract({ ...toMint(piece, to), account: BANK, abi });
    // A block after each mint puts the pieces on the chain one by one, in the order of the list.
    await chain.mine({ blocks: 1 });
  }
}

type Owned = { contract: string; tokenId: string; standard: 'ERC721' | 'ERC1155'; amount: bigint };

/**
 * Adds up what came in and went out for each token of each contract. A map keeps the place of a
 * key's first entry, so a piece that left and came back stays where it first appeared; the result
 * is then reversed.
 */
function readOwned(transactions: readonly IndexedTransaction[], account: string): Owned[] {
  const owned = new Map<string, Owned>();
  for (const { from, to, amount, tokenId, transferType, contractAddress } of transactions.flatMap(
    ({ valueTransfers }) => valueTransfers,
  )) {
    // Coins and plain tokens have no token id and are skipped. Ids are text, so "0" is not empty
    // and stays.
    if (!tokenId || !contractAddress || (from !== account && to !== account)) continue;
    const key = `${contractAddress}/${tokenId}`;
    const standard = transferType === 'erc1155' ? 'ERC1155' : 'ERC721';
    const piece = owned.get(key) ?? { contract: contractAddress, tokenId, standard, amount: 0n };
    // A missing amount counts as one piece. A transfer to oneself sets both numbers and cancels
    // out; 5 received and 2 sent leave 3.
    const [got, gave] = [to === account ? BigInt(amount ?? 1) : 0n, from === account ? BigInt(amount ?? 1) : 0n];
    owned.set(key, { ...piece, amount: piece.amount + got - gave });
  }
  // Pieces that were given away entirely end at zero and drop out.
  return [...owned.values()].filter(({ amount }) => amount > 0n).reverse();
}

function describe({ worldUrl }: Surroundings, chainId: number, { contract, tokenId, standard, amount }: Owned): Listed {
  // An unknown contract finds no collection; it is then listed without a name or metadata and not
  // as spam.
  const collection = Object.values(collections).find(({ address }) => address.toLowerCase() === contract);
  // Only pieces with an `ipfs:` address get metadata here; others are listed without it.
  const piece = pieces.find(
    (one) => collections[one.in] === collection && one.id === BigInt(tokenId) && one.uri.startsWith('ipfs:'),
  );
  // Takes the file name as the key of the document: an address that ends in `/patch.json` gives
  // `patch`.
  const name = /(\w+)\.json$/.exec(piece?.uri ?? '')?.[1] as keyof typeof pieceDocuments | undefined;
  // The API hosts copies of all media, except for "patch", which keeps its original address.
  const copyOf = (uri: string) => (name === 'patch' ? uri : `${worldUrl}/nfts/media/${uri.split('/').at(-1)}`);
  const document: { image: string; animation_url?: string } | undefined = name && pieceDocuments[name];
  const bids = BIDS[contract];
  // Optional parts are spread in, so a missing bid or document leaves its field out altogether.
  return {
    chainId,
    contract: contract as `0x${string}`,
    tokenId,
    standard,
    amount: String(amount),
    isSpam: collection === collections.prizes,
    collection: {
      name: collection?.name,
      ...(bids && { topBid: { native: bids.collection } }),
    },
    ...(bids?.piece && { topBid: { native: bids.piece } }),
    ...(document && {
      metadata: {
        ...document,
        image: copyOf(document.image),
        ...(document.animation_url && { animation_url: copyOf(document.animation_url) }),
      },
    }),
  };
}
