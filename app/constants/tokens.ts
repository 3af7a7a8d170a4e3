import { CHAIN_IDS, ZERO_ADDRESS } from '@nembra/primitives';
import { KUSD_TOKEN_ADDRESS_BY_CHAIN } from './kusd';

export const AssetType = { Native: 'NATIVE', ERC20: 'ERC20', ERC721: 'ERC721', ERC1155: 'ERC1155' } as const;
export type AssetType = (typeof AssetType)[keyof typeof AssetType];

export const TokenStandard = { ERC20: 'ERC20', ERC721: 'ERC721', ERC1155: 'ERC1155', none: 'NONE' } as const;
export type TokenStandard = (typeof TokenStandard)[keyof typeof TokenStandard];

/**
 * The number of decimals that most tokens have. Never use it as a guess for an amount that the user is about to sign.
 */
export const ERC20_DEFAULT_DECIMALS = 18;

export const NATIVE_DECIMALS = 18;

/** Stands for the native coin among the tokens that can pay a fee. */
export const NATIVE_TOKEN_ADDRESS = ZERO_ADDRESS;

/** The kUSD contract on Ethereum, in lower case; the zero address in a build that has none there. */
export const MAINNET_KUSD_TOKEN_ADDRESS = (
  KUSD_TOKEN_ADDRESS_BY_CHAIN[CHAIN_IDS.MAINNET] ?? ZERO_ADDRESS
).toLowerCase();
