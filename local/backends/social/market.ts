import { dollarPrices } from '../../chain/dollarPrices';
import { tokens } from '../../chain/tokens';
import type { Surroundings } from '../backend';
import { createHyperliquid } from '../hyperliquid';
import { findMarket, priceBefore } from '../prices/markets';

/** An asset that traders buy and sell. */
export type Asset = {
  chain: string;
  tokenAddress: string;
  tokenSymbol: string;
  tokenName: string;
  /** The price API's id, for a spot token. */
  assetId?: string;
};

const ether = '0x0000000000000000000000000000000000000000';
const perp = (coin: string, tokenName: string): Asset => ({
  chain: 'hyperliquid',
  tokenAddress: coin,
  tokenSymbol: coin,
  tokenName,
});

/**
 * The traded assets. Two share a symbol, one has no price history, and one is on a chain that the wallet doesn't
 * know.
 */
export const assets = {
  coin: {
    chain: 'ethereum',
    tokenAddress: tokens.coin.address,
    tokenSymbol: 'LCOIN',
    tokenName: 'Local Coin',
    assetId: `eip155:1/erc20:${tokens.coin.address}`,
  },
  ether: {
    chain: 'ethereum',
    tokenAddress: ether,
    tokenSymbol: 'ETH',
    tokenName: 'Ethereum',
    assetId: 'eip155:1/slip44:60',
  },
  baseEther: {
    chain: 'base',
    tokenAddress: ether,
    tokenSymbol: 'ETH',
    tokenName: 'Ethereum',
    assetId: 'eip155:8453/slip44:60',
  },
  sol: {
    chain: 'solana',
    tokenAddress: 'So11111111111111111111111111111111111111112',
    tokenSymbol: 'SOL',
    tokenName: 'Solana',
    assetId: 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp/slip44:501',
  },
  ticket: { chain: 'ethereum', tokenAddress: tokens.ticket.address, tokenSymbol: 'LTICKET', tokenName: 'Local Ticket' },
  elsewhere: { chain: 'moonbase', tokenAddress: `0x${'77'.repeat(20)}`, tokenSymbol: 'LUNE', tokenName: 'Lune' },
  btcPerp: perp('BTC', 'Bitcoin'),
  ethPerp: perp('ETH', 'Ethereum'),
  goldPerp: perp('alt:GOLD', 'Gold'),
  altPerp: perp('alt:BTC', 'Bitcoin in USDE'),
} satisfies Record<string, Asset>;
export type AssetName = keyof typeof assets;

/** Reads an asset's price at a time, from the same history that the wallet's charts show. */
export function createPriceOf(world: Surroundings) {
  return ({ chain, tokenAddress, assetId }: Asset, time: number): number => {
    if (chain === 'hyperliquid') {
      const market = world.use(createHyperliquid).exchangeOf('mainnet').findMarket(tokenAddress);
      return market ? market.history.priceAt(time) : 1;
    }
    const market = assetId ? findMarket(assetId, dollarPrices) : undefined;
    // A millisecond may have passed since the caller read the clock.
    const seconds = Math.max(0, Math.round((world.now() - time) / 1000));
    return market ? priceBefore(market, seconds * 1000) : 1;
  };
}
