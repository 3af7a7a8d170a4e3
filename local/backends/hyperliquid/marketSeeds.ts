import { dollarPrices } from '../../chain/dollarPrices';

/** The initial values of a market. Its prices have at most 6 - szDecimals decimals. */
export type MarketSeed = {
  coin: string;
  price: number;
  szDecimals: number;
  maxLeverage: number;
  /** The volatility: 1 moves the price by a few percent a day. */
  volatility: number;
  dayVolumeUsd: number;
  openInterestUsd: number;
  /** The hourly funding rate, in billionths. */
  fundingRate?: number;
  /** Positions in such a market have isolated margin. With "strictIsolated" they also keep it until they are closed. */
  marginMode?: 'strictIsolated' | 'noCross';
  isDelisted?: true;
  hasGrowthMode?: true;
  /** Hours between the listing and the start of the back ends; without it the market is years old. */
  listedHoursAgo?: number;
  name: string;
  category: 'crypto' | 'stock' | 'pre-ipo' | 'forex' | 'commodity' | 'index' | 'etf';
  description?: string;
  keywords?: string[];
};

export type DexSeed = {
  /** Empty for the main DEX. */
  name: string;
  fullName: string;
  /** The spot token index of its collateral. */
  collateralToken: number;
  deployerFeeScale: string;
  markets: MarketSeed[];
};

type Row = [coin: string, name: string, price: number, szDecimals: number, maxLeverage: number, millionsADay: number];

const crypto: Row[] = [
  ['BTC', 'Bitcoin', 65_000, 5, 40, 3200],
  ['ETH', 'Ethereum', dollarPrices.ETH, 4, 25, 1900],
  ['SOL', 'Solana', 148.2, 2, 20, 610],
  ['XRP', 'XRP', 0.5824, 0, 20, 240],
  ['BNB', 'BNB', dollarPrices.BNB, 3, 10, 95],
  ['DOGE', 'Dogecoin', 0.12345, 0, 10, 180],
  ['AVAX', 'Avalanche', dollarPrices.AVAX, 2, 10, 60],
  ['LINK', 'Chainlink', 14.25, 1, 10, 75],
  ['ADA', 'Cardano', 0.3871, 0, 10, 44],
  ['SUI', 'Sui', 1.8462, 1, 10, 130],
  ['LTC', 'Litecoin', 71.35, 2, 10, 38],
  ['DOT', 'Polkadot', 4.512, 1, 10, 22],
  ['UNI', 'Uniswap', 7.215, 1, 10, 31],
  ['AAVE', 'Aave', 152.4, 2, 10, 48],
  ['ARB', 'Arbitrum', 0.5512, 1, 10, 36],
  ['OP', 'Optimism', 1.4325, 1, 10, 29],
  ['NEAR', 'Near', 4.721, 1, 10, 27],
  ['TRX', 'Tron', 0.15234, 0, 10, 18],
  ['POL', 'Polygon', dollarPrices.POL, 0, 5, 12],
  ['kPEPE', 'Pepe', 0.009876, 0, 10, 110],
  ['DOGS', 'Dogs', 0.000512, 0, 3, 4],
];

const main: MarketSeed[] = [
  ...crypto.map(
    ([coin, name, price, szDecimals, maxLeverage, millionsADay], index): MarketSeed => ({
      coin,
      name,
      price,
      szDecimals,
      maxLeverage,
      volatility: index < 2 ? 0.7 : 1.2,
      dayVolumeUsd: millionsADay * 1e6,
      openInterestUsd: millionsADay * 4e5,
      fundingRate: index % 5 === 3 ? -8_400 : 12_500,
      category: 'crypto',
      ...(coin === 'BTC' && { description: 'The first and largest cryptocurrency.', keywords: ['gold', 'satoshi'] }),
      ...(coin === 'ETH' && { description: 'The coin that pays for programs on Ethereum.', keywords: ['ether'] }),
      ...(coin === 'kPEPE' && { description: 'A thousand PEPE.', keywords: ['pepe', 'meme'] }),
    }),
  ),
  {
    coin: 'OLDC',
    name: 'Old Coin',
    price: 0.4,
    szDecimals: 1,
    maxLeverage: 3,
    volatility: 1,
    dayVolumeUsd: 0,
    openInterestUsd: 0,
    isDelisted: true,
    category: 'crypto',
  },
  {
    coin: 'NOVA',
    name: 'Nova',
    price: 2.1874,
    szDecimals: 1,
    maxLeverage: 3,
    volatility: 3,
    dayVolumeUsd: 9e6,
    openInterestUsd: 2e6,
    marginMode: 'strictIsolated',
    listedHoursAgo: 6,
    category: 'crypto',
    description: 'Listed today.',
  },
];

const traded: [Row, MarketSeed['category']][] = [
  [['TSLA', 'Tesla', 251.3, 3, 10, 42], 'stock'],
  [['NVDA', 'Nvidia', 131.72, 3, 10, 66], 'stock'],
  [['AAPL', 'Apple', 227.4, 3, 10, 21], 'stock'],
  [['GOLD', 'Gold', 2648.5, 4, 20, 58], 'commodity'],
  [['SILVER', 'Silver', 31.24, 2, 20, 17], 'commodity'],
  [['OIL', 'Crude oil', 69.83, 2, 10, 14], 'commodity'],
  [['EUR', 'Euro', 1.0842, 1, 50, 25], 'forex'],
  [['GBP', 'Pound sterling', 1.2671, 1, 50, 9], 'forex'],
  [['SP500', 'S&P 500', 5921.4, 4, 20, 33], 'index'],
];

const stocks: MarketSeed[] = traded.map(
  ([[coin, name, price, szDecimals, maxLeverage, millionsADay], category], index) => ({
    coin: `xyz:${coin}`,
    name,
    price,
    szDecimals,
    maxLeverage,
    volatility: category === 'forex' ? 0.1 : 0.5,
    dayVolumeUsd: millionsADay * 1e6,
    openInterestUsd: millionsADay * 3e5,
    fundingRate: 6_250,
    marginMode: 'noCross',
    ...(index === 2 && { hasGrowthMode: true }),
    category,
    ...(coin === 'GOLD' && { description: 'An ounce of gold.', keywords: ['xau', 'metal'] }),
  }),
);

const elsewhere: MarketSeed[] = [
  {
    coin: 'alt:BTC',
    name: 'Bitcoin in USDE',
    price: 65_000,
    szDecimals: 5,
    maxLeverage: 20,
    volatility: 0.7,
    dayVolumeUsd: 3e6,
    openInterestUsd: 1e6,
    marginMode: 'strictIsolated',
    category: 'crypto',
  },
  {
    coin: 'alt:GOLD',
    name: 'Gold in USDE',
    price: 3900,
    szDecimals: 3,
    maxLeverage: 10,
    volatility: 0.3,
    dayVolumeUsd: 1e6,
    openInterestUsd: 4e5,
    marginMode: 'strictIsolated',
    category: 'commodity',
  },
];

const mainDex: DexSeed = { name: '', fullName: '', collateralToken: 0, deployerFeeScale: '0.0', markets: main };
const stockDex: DexSeed = {
  name: 'xyz',
  fullName: 'XYZ',
  collateralToken: 0,
  deployerFeeScale: '1.0',
  markets: stocks,
};
const otherDex: DexSeed = {
  name: 'alt',
  fullName: 'Alt',
  collateralToken: 1,
  deployerFeeScale: '0.5',
  markets: elsewhere,
};

/** The DEXs of each network. Mainnet and testnet number their markets and DEXs differently, like the real ones. */
export const dexSeeds = {
  mainnet: [mainDex, stockDex, otherDex],
  testnet: [{ ...mainDex, markets: [...main.slice(3), ...main.slice(0, 3)] }, otherDex, stockDex],
} satisfies Record<string, readonly DexSeed[]>;

/** Adds `count` markets to the main DEX: CROWD1, CROWD2 and so on. */
export function crowd([first, ...others]: readonly DexSeed[], count: number): DexSeed[] {
  const [model] = first?.markets ?? [];
  if (!first || !model) throw new Error('There is no market to go by');
  const more = Array.from({ length: count }, (_, index) => ({
    ...model,
    coin: `CROWD${index + 1}`,
    name: `Crowd ${index + 1}`,
    price: 100 + index,
    szDecimals: 2,
  }));
  return [{ ...first, markets: [...first.markets, ...more] }, ...others];
}

/** The spot tokens, by index. */
export const spotTokens = [
  { name: 'USDC', szDecimals: 8, weiDecimals: 8, tokenId: '0x6d1e7cde53ba9467b783cb7c530ce054' },
  { name: 'USDE', szDecimals: 2, weiDecimals: 8, tokenId: '0x2e6d84f2d7ca82e6581e03523e4389f7' },
] as const;
