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

/** An amount in the chain's coin, and its value in dollars at that time. */
export type NftPrice = { native: string; usd?: number };

export type NftCollection = {
  name?: string;
  image?: string;
  /** The number of NFTs in the collection. */
  tokenCount?: number;
  creator?: string;
  topBid?: NftPrice;
};

/** Untrusted data about an NFT. It is cleaned and shortened, but may be false. */
export type NftMetadata = {
  name?: string;
  description?: string;
  /** An https, `ipfs:` or `data:` URL, like the fields below. */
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
  /** Decimal: an id can have 78 digits. */
  tokenId: string;
  chainId: Hex;
  standard: NftStandard;
  tokenURI?: string;
  /** Undefined until the ownership could be checked. */
  isCurrentlyOwned?: boolean;
  /** For ERC-1155: how many the account owns. */
  balance?: string;
};

export type NftContract = { address: Hex; name?: string; symbol?: string; logo?: string };

export type NftIdentity = Pick<Nft, 'address' | 'tokenId' | 'chainId'>;

/** By lower-case account address, then by hex chain id. */
export type ByAccountAndChain<Item> = Record<string, Record<Hex, Item[]>>;

export type NftControllerState = {
  allNfts: ByAccountAndChain<Nft>;
  allNftContracts: ByAccountAndChain<NftContract>;
  /** NFTs that the user has removed. Searches do not add them again. */
  ignoredNfts: (NftIdentity & { owner: string })[];
};

/** A search result. Missing metadata is read from the contract. */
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
