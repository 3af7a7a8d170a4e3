/*
 * Turns an untrusted answer of the NFT index into FoundNft records. The schemas check and convert
 * the page, parseNftsPage drops entries marked as spam, and toFoundNft brings the rest into the
 * form that the controllers store and compare.
 */
import {
  AddressSchema,
  AmountSchema,
  ChainNumberSchema,
  CountSchema,
  DecimalAmountSchema,
  detail,
  type Hex,
  LabelSchema,
  PriceSchema,
  TimeMsSchema,
  toHex,
  usableEntries,
} from '@nembra/primitives';
import * as v from 'valibot';
import { readMediaUri, toMetadata } from './readMetadata';
import type { FoundNft } from './types';

/**
 * A value that readMediaUri refuses, such as a number, becomes undefined instead of failing the
 * schema.
 */
const MediaSchema = v.optional(v.pipe(v.unknown(), v.transform(readMediaUri)));

const NftPriceSchema = v.object({ native: DecimalAmountSchema, usd: detail(PriceSchema) });

const CollectionSchema = v.object({
  name: detail(LabelSchema),
  image: MediaSchema,
  tokenCount: detail(CountSchema),
  creator: detail(AddressSchema),
  topBid: detail(NftPriceSchema),
});

const FoundNftSchema = v.object({
  chainId: ChainNumberSchema,
  contract: AddressSchema,
  tokenId: AmountSchema,
  standard: v.picklist(['ERC721', 'ERC1155']),
  amount: detail(AmountSchema),
  isSpam: detail(v.boolean()),
  /** From the NFT's own document. */
  metadata: detail(v.record(v.string(), v.unknown())),
  imagePreview: MediaSchema,
  collection: detail(CollectionSchema),
  lastSale: detail(v.object({ ...NftPriceSchema.entries, timestamp: detail(TimeMsSchema) })),
  topBid: detail(NftPriceSchema),
});

/** The service's answers. The stand-in back end is checked against the same schema. */
const NftsPageSchema = v.object({
  nfts: usableEntries(FoundNftSchema),
  cursor: v.nullish(v.pipe(v.string(), v.maxLength(500))),
});

/**
 * The input type describes the raw answer, before the schemas transform it.
 */
export type NftsPage = v.InferInput<typeof NftsPageSchema>;

/** Leaves out spam: anyone can send any number of NFTs. */
export function parseNftsPage(answer: unknown): { nfts: FoundNft[]; cursor: string | null | undefined } {
  // Throws if the page itself does not fit, for example with a cursor of 501 characters, which
  // ends the search.
  const { nfts, cursor } = v.parse(NftsPageSchema, answer);
  return { nfts: nfts.filter(({ isSpam }) => !isSpam).map(toFoundNft), cursor };
}

function toFoundNft({
  chainId,
  contract,
  tokenId,
  standard,
  amount,
  isSpam: _,
  metadata,
  ...known
}: v.InferOutput<typeof FoundNftSchema>): FoundNft {
  // An undefined field would overwrite the stored value when NftController merges records.
  const details = Object.fromEntries(Object.entries(known).filter(([, value]) => value !== undefined));
  // Ids are written as plain decimals because isSameNft compares them as strings. An ERC1155 entry
  // without an amount counts as one piece, and ERC721 gets no balance.
  return {
    address: contract.toLowerCase() as Hex,
    tokenId: BigInt(tokenId).toString(),
    chainId: toHex(chainId),
    standard,
    ...(standard === 'ERC1155' && { balance: amount ?? '1' }),
    // Without a document from the service, the NFT's contract is asked for one.
    ...(metadata && { metadata: { ...toMetadata(metadata), ...details } }),
  };
}
