import { CHAIN_IDS, ZERO_ADDRESS } from '@nembra/primitives';
import { KUSD_TOKEN_ADDRESS_BY_CHAIN } from './kusd';

export const AssetType = { Native: 'NATIVE', ERC20: 'ERC20', ERC721: 'ERC721', ERC1155: 'ERC1155' } as const;
export type AssetType = (typeof AssetType)[keyof typeof AssetType];

export const TokenStandard = { ERC20: 'ERC20', ERC721: 'ERC721', ERC1155: 'ERC1155', none: 'NONE' } as const;
export type TokenStandard = (typeof TokenStandard)[keyof typeof TokenStandard];

/** What most tokens have. No amount that somebody is about to sign is shown with it as a guess. */
export const ERC20_DEFAULT_DECIMALS = 18;

export const NATIVE_DECIMALS = 18;

/** Stands for the network's coin among the tokens that can pay a fee. */
export const NATIVE_TOKEN_ADDRESS = ZERO_ADDRESS;

/** In lower case. */
export const MAINNET_KUSD_TOKEN_ADDRESS = KUSD_TOKEN_ADDRESS_BY_CHAIN[CHAIN_IDS.MAINNET]?.toLowerCase() ?? '';
