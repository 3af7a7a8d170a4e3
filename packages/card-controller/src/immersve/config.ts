import { type CaipChainId, isSameAddress } from '@nembra/primitives';

export type ImmersveConfig = {
  baseUrl: string;
  /** The issuer's id for this app. */
  clientApplicationId: string;
  /** The site that the user signs in to. */
  appUrl: string;
};

/** The ids of this product in the issuer's programme. */
export type ImmersveProgramConfig = {
  fundingChannelId?: string;
  cardProgramId?: string;
  /** The contract that the user approves to collect purchases. */
  spenderAddress?: string;
};

/** The token that a card spends, by the issuer's name for the network. */
export type ImmersveFundingToken = {
  address: string;
  symbol: string;
  name: string;
  decimals: number;
  chainId: CaipChainId;
};

const TOKENS: Record<string, ImmersveFundingToken | undefined> = {
  'base-mainnet': {
    address: '0x833589fCD6eDb6E08f4c7C32D4f71b54bdA02913',
    symbol: 'USDC',
    name: 'USD Coin',
    decimals: 6,
    chainId: 'eip155:8453',
  },
  'base-sepolia': {
    address: '0x036CbD53842c5426634e7929541eC2318f3dCF7e',
    symbol: 'USDC',
    name: 'USD Coin',
    decimals: 6,
    chainId: 'eip155:84532',
  },
};

export const isImmersveChain = (chainId: CaipChainId): boolean =>
  Object.values(TOKENS).some((token) => token?.chainId === chainId);

export const isImmersveFundingToken = (chainId: CaipChainId, address: string): boolean =>
  Object.values(TOKENS).some((token) => token?.chainId === chainId && isSameAddress(token.address, address));

/** Throws for a network that the card cannot spend from. */
export function getImmersveFundingToken(network: string): ImmersveFundingToken {
  const token = Object.hasOwn(TOKENS, network) ? TOKENS[network] : undefined;
  if (!token) throw new Error(`Unsupported Immersve funding network: ${network}`);
  return token;
}
