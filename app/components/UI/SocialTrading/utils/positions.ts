import { getPerpsDexFromSymbol, getPerpsDisplaySymbol } from '@nembra/perps-controller';
import { type CaipChainId, CHAIN_IDS, toEvmCaipChainId } from '@nembra/primitives';
import type { Position, Trade } from '@nembra/social-controllers';
import { getNetworkImageSource } from '~/util/networks';

/** The service's name for the perps exchange. */
export const HYPERLIQUID_CHAIN_NAME = 'hyperliquid';
/** The market list that the wallet uses for markets of other lists. */
export const XYZ_DEX = 'xyz';

const CHAIN_IDS_BY_NAME: Readonly<Record<string, CaipChainId>> = {
  ethereum: 'eip155:1',
  base: 'eip155:8453',
  arbitrum: 'eip155:42161',
  optimism: 'eip155:10',
  polygon: 'eip155:137',
  tivra: 'eip155:59144',
  bsc: 'eip155:56',
  solana: 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp',
  robinhood: 'eip155:4663',
};

/** The service returns times in seconds or in milliseconds. */
export function tradeTimestampToMs(timestamp: number): number {
  return timestamp > 0 && timestamp < 1_000_000_000_000 ? timestamp * 1000 : timestamp;
}

export function isPerpPosition({ chain, perpPositionType }: Partial<Position>): boolean {
  return (perpPositionType ?? null) !== null || chain?.toLowerCase() === HYPERLIQUID_CHAIN_NAME;
}

export const getPerpPositionDirection = ({ perpPositionType }: Partial<Position>) => perpPositionType ?? null;

export function isPerpTrade({ classification, perpPositionType }: Partial<Trade>): boolean {
  return classification === 'perp' || (perpPositionType ?? null) !== null;
}

export function getPerpTradeDirection({ classification, direction, perpPositionType }: Partial<Trade>) {
  if (perpPositionType) return perpPositionType;
  if (classification !== 'perp') return null;
  return direction === 'sell' ? 'short' : 'long';
}

/** What a perps trade did. A sale that closes a position means that it was opened by buying. */
export function getPerpTradeAction({ direction, intent, ...trade }: Trade) {
  const isEntry = intent === 'enter';
  const entry = (direction === 'buy') === isEntry ? 'buy' : 'sell';
  const side = getPerpTradeDirection({ ...trade, classification: 'perp', direction: entry }) ?? 'long';
  return `${isEntry ? 'opened' : 'closed'}_${side}` as const;
}

export function isClosedPosition(position: Partial<Position>): boolean {
  const { currentValueUSD, marginUsd, positionAmount, soldUsd = 0 } = position;
  if (!isPerpPosition(position)) return positionAmount === 0 && soldUsd > 0;
  return (currentValueUSD ?? marginUsd ?? positionAmount) === 0;
}

/**
 * The market in which the wallet can trade the same asset. For a market of another list, the caller must check that it
 * exists.
 */
export function getSupportedXyzPerpMarketSymbol(symbol: string): {
  targetSymbol: string;
  requiresXyzMarketCheck: boolean;
} {
  const dex = getPerpsDexFromSymbol(symbol);
  if (!dex || dex.toLowerCase() === XYZ_DEX) return { targetSymbol: symbol, requiresXyzMarketCheck: false };
  return { targetSymbol: `${XYZ_DEX}:${getPerpsDisplaySymbol(symbol)}`, requiresXyzMarketCheck: true };
}

export function chainNameToId(name: string): CaipChainId | undefined {
  const key = name.toLowerCase();
  return Object.hasOwn(CHAIN_IDS_BY_NAME, key) ? CHAIN_IDS_BY_NAME[key] : undefined;
}

export const isSupportedChain = (name: string): boolean => chainNameToId(name) !== undefined;

export function getPositionNetworkBadge(name: string) {
  if (name.toLowerCase() === HYPERLIQUID_CHAIN_NAME) {
    const imageSource = getNetworkImageSource({ chainId: toEvmCaipChainId(CHAIN_IDS.HYPER_EVM) });
    return { name: 'Hyperliquid', imageSource };
  }
  const chainId = chainNameToId(name);
  return chainId && { name, imageSource: getNetworkImageSource({ chainId }) };
}
