/*
 * Builds the NFT content in layers at import: media files, then metadata documents that link to
 * them by content id, then the pieces to mint, some of which link to the documents. The
 * declarations must keep this order, because each layer computes its links from the one before.
 * The gateway's table is keyed by the same content ids, so links and served files agree.
 */
import { readFileSync } from 'node:fs';
import type { Address } from 'viem';
import { type Content, cidOf } from '../ipfsContent';
import { drawArches, drawFlower, drawHorizon, drawOrbits, drawQuilt } from './art';
import { collections } from './collections';

/**
 * The path is resolved against this module, not the working directory. The read is synchronous, so
 * a missing file makes the import fail.
 */
const readMedia = (name: string) => readFileSync(new URL(`./media/${name}`, import.meta.url));

/** The media files of the NFTs, on IPFS and on the NFT API's own host. */
export const pieceMedia = {
  'dune.png': readMedia('dune.png'),
  'tide.svg': drawHorizon(['#16224a', '#f3ecd6', '#34498d', '#4d70bd', '#87a5de', '#cddcf4'], 128),
  'orbit.svg': drawOrbits(['#15151f', '#8f93b8', '#f3b765', '#b7c1f0']),
  'orbit.webm': readMedia('orbit.webm'),
  /** A video whose address has no file extension. */
  orbit: readMedia('orbit.webm'),
  'patch.svg': drawQuilt(['#d9553c', '#f4ecda', '#eab54d', '#1f3d5c']),
  'pass.svg': drawArches(['#0f4f48', '#1d8478', '#6fc0b0', '#f7f2e8', '#f2b868']),
} satisfies Record<string, Content>;

/**
 * The id covers the whole set of media, so these links share it and change together when one file
 * changes.
 */
const mediaUri = (name: keyof typeof pieceMedia) => `ipfs://${cidOf(pieceMedia)}/${name}`;

/**
 * This drawing is not among the media files: the herbarium piece carries the markup itself in a
 * data URI. It is percent-encoded there, because the # of a colour would otherwise start a URL
 * fragment.
 */
const aster = drawFlower(['#f6e3e5', '#d9557f', '#4a1a36']);

/** The metadata documents of the NFTs. */
export const pieceDocuments = {
  dune: {
    name: 'Dune 214',
    description: 'The sun goes down behind the third ridge. One of five hundred evenings, each of which comes once.',
    image: mediaUri('dune.png'),
    attributes: [
      { trait_type: 'Hour', value: 'Evening' },
      { trait_type: 'Ridges', value: 4 },
    ],
  },
  tide: { name: 'Tide 87', description: 'High water at night.', image: mediaUri('tide.svg') },
  orbit: {
    name: 'Orbit 9',
    description: 'Three planets that meet every nine years.',
    image: mediaUri('orbit.svg'),
    animation_url: mediaUri('orbit.webm'),
  },
  patch: { name: 'Patch 1032', description: 'Nine squares, none twice.', image: mediaUri('patch.svg') },
  pass: {
    name: 'Season pass',
    description: 'Lets its holder into the harbour from spring to autumn.',
    image: mediaUri('pass.svg'),
  },
} satisfies Record<string, object>;

const documents: Content = Object.fromEntries(
  Object.entries(pieceDocuments).map(([name, document]) => [`${name}.json`, JSON.stringify(document)]),
);

/** The NFT files that the IPFS gateway serves. */
export const pinnedPieces: Record<string, Content> = {
  [cidOf(pieceMedia)]: pieceMedia,
  [cidOf(documents)]: documents,
};

const onIpfs = (name: keyof typeof pieceDocuments) => `ipfs://${cidOf(documents)}/${name}.json`;

type Piece = { in: keyof typeof collections; id: bigint; copies?: bigint; uri: string };

/** The ready wallet's NFTs: on Ethereum from the start, on Arbitrum after the first request for that chain. */
export const pieces: Piece[] = [
  { in: 'prizes', id: 1n, uri: '' },
  { in: 'horizons', id: 4821n, uri: '' },
  {
    in: 'herbarium',
    id: 51n,
    uri: `data:application/json,${encodeURIComponent(JSON.stringify({ name: 'Aster 51', description: 'Picked in October.', image_data: aster }))}`,
  },
  { in: 'passes', id: 5n, copies: 5n, uri: onIpfs('pass') },
  { in: 'horizons', id: 87n, uri: onIpfs('tide') },
  { in: 'horizons', id: 214n, uri: onIpfs('dune') },
  { in: 'quilts', id: 1032n, uri: onIpfs('patch') },
  { in: 'skies', id: 9n, uri: onIpfs('orbit') },
];

/**
 * A piece with copies gets the four-argument mint of an Edition: the pass becomes [to, 5n, 5n,
 * uri]. The others leave the amount out, and 0n would count as absent too. The caller adds the
 * contract name.
 */
export const toMint = ({ in: place, id, copies, uri }: Piece, to: Address) => ({
  address: collections[place].address,
  functionName: 'mint',
  args: copies ? [to, id, copies, uri] : [to, id, uri],
});
