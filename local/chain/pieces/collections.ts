/*
 * Describes the NFT collections by key, with the chain, contract and address that placing and
 * minting read from here.
 */
import type { Address } from 'viem';
import { localAddress } from '../keys';

type Collection = {
  chainId: number;
  contract: 'Collectible' | 'Edition';
  address: Address;
  name: string;
  symbol?: string;
};

/**
 * The symbol picks the contract: "Harbor" has none and becomes an Edition, while the others become
 * a Collectible. The address is made from the name alone, without the chain id.
 */
const collection = (chainId: number, name: string, symbol?: string): Collection => ({
  chainId,
  contract: symbol ? 'Collectible' : 'Edition',
  address: localAddress(name),
  name,
  symbol,
});

/** The NFT collections. Everyone can mint them. */
export const collections = {
  horizons: collection(1, 'Horizons', 'HRZN'),
  herbarium: collection(1, 'Herbarium', 'HERB'),
  passes: collection(1, 'Harbor'),
  /** The NFT API reports this collection as spam. */
  prizes: collection(1, 'Claim your prize', 'PRIZE'),
  skies: collection(42161, 'Slow Skies', 'SKIES'),
  quilts: collection(42161, 'Quilts', 'QUILT'),
} satisfies Record<string, Collection>;
