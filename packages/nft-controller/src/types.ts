import type { AccountsControllerActions } from '@nembra/accounts-controller';
import type { AssetsContractControllerActions } from '@nembra/assets-contract-controller';
import type { ControllerGetStateAction, ControllerStateChangeEvent, Messenger } from '@nembra/controller-host';
import type { NetworkControllerActions } from '@nembra/network-controller';
import type { PhishingControllerActions } from '@nembra/phishing-controller';
import type { PreferencesControllerEvents } from '@nembra/preferences-controller';
import type { Hex } from '@nembra/primitives';
import type { TransactionControllerEvents } from '@nembra/transaction-controller';

export type NftStandard = 'ERC721' | 'ERC1155';

export type NftTrait = { traitType: string; value: string };

/** An amount of the chain's own coin, and what it was worth in dollars. */
export type NftPrice = { native: string; usd?: number };

export type NftCollection = {
  name?: string;
  image?: string;
  /** How many pieces it has. */
  tokenCount?: number;
  creator?: string;
  topBid?: NftPrice;
};

/** What is told about a piece by strangers: cleaned and of limited length, but true of nothing. */
export type NftMetadata = {
  name?: string;
  description?: string;
  /** An https, `ipfs:` or `data:` address, as those below. */
  image?: string;
  imagePreview?: string;
  imageOriginal?: string;
  animation?: string;
  /** Six hex digits. */
  backgroundColor?: string;
  externalLink?: string;
  attributes?: NftTrait[];
  collection?: NftCollection;
  lastSale?: NftPrice & { timestamp?: number };
  topBid?: NftPrice;
};

export type Nft = NftMetadata & {
  /** The contract, in lower case. */
  address: Hex;
  /** In decimals: an id may have 78 digits. */
  tokenId: string;
  chainId: Hex;
  standard: NftStandard;
  tokenURI?: string;
  /** Unknown until somebody could be asked. */
  isCurrentlyOwned?: boolean;
  /** How many of an ERC-1155 piece. */
  balance?: string;
};

export type NftContract = { address: Hex; name?: string; symbol?: string; logo?: string };

export type NftIdentity = Pick<Nft, 'address' | 'tokenId' | 'chainId'>;

/** By account address in lower case, then by hex chain id. */
export type ByAccountAndChain<Item> = Record<string, Record<Hex, Item[]>>;

export type NftControllerState = {
  allNfts: ByAccountAndChain<Nft>;
  allNftContracts: ByAccountAndChain<NftContract>;
  /** Removed by their owner: no search brings them back. */
  ignoredNfts: (NftIdentity & { owner: string })[];
};

/** What a search has found. What it does not tell is read from the contract. */
export type FoundNft = NftIdentity & { standard: NftStandard; balance?: string; metadata?: NftMetadata };

export type NftControllerActions = ControllerGetStateAction<'NftController', NftControllerState>;
export type NftControllerEvents = ControllerStateChangeEvent<'NftController', NftControllerState>;

export type NftControllerMessenger = Messenger<
  'NftController',
  | NftControllerActions
  | AccountsControllerActions
  | AssetsContractControllerActions
  | NetworkControllerActions
  | PhishingControllerActions,
  NftControllerEvents | PreferencesControllerEvents | TransactionControllerEvents
>;
