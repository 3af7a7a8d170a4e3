import { CHAIN_IDS, type Hex, NATIVE_ASSETS, parseCaipChainId, toHex, ZERO_ADDRESS } from '@nembra/primitives';
import { TransactionType } from '@nembra/transaction-controller';

// The texts of the first two tables are used in remote flags and in stored state: never change one.
export const TransactionPayStrategy = {
  Across: 'across',
  Relay: 'relay',
  Fiat: 'fiat',
  Server: 'server',
  /** Marks a quote with nothing to do. No strategy has this name. */
  None: 'none',
} as const;
export type TransactionPayStrategy = (typeof TransactionPayStrategy)[keyof typeof TransactionPayStrategy];

export function isTransactionPayStrategy(value: unknown): value is TransactionPayStrategy {
  return Object.values<unknown>(TransactionPayStrategy).includes(value);
}

/** A special source of funds that replaces the account's own balance. */
export const PaymentOverride = { MoneyAccount: 'moneyAccount' } as const;
export type PaymentOverride = (typeof PaymentOverride)[keyof typeof PaymentOverride];

export const CHAIN_ID_MAINNET = CHAIN_IDS.MAINNET;
export const CHAIN_ID_ARBITRUM = CHAIN_IDS.ARBITRUM;
export const CHAIN_ID_POLYGON = CHAIN_IDS.POLYGON;
export const CHAIN_ID_MONAD = CHAIN_IDS.MONAD;
/** The Relay API's id for the exchange. Local development chains use the same id, so it is in no list of networks. */
export const CHAIN_ID_HYPERCORE: Hex = '0x539';

/**
 * How long a provider can execute the calls that it was handed. They cannot be revoked; it normally sends them within
 * seconds.
 */
export const HANDED_OVER_SECONDS = 5 * 60;
/** After this time the provider has reported a result, or the calls were never executed. */
export const HANDED_OVER_LIFE_MS = 10 * 60_000;

/** Stands for a chain's native coin in payment records and requests to the Relay API. */
export const NATIVE_TOKEN_ADDRESS = ZERO_ADDRESS;

export const USDC_DECIMALS = 6;
export const HYPERCORE_USDC_DECIMALS = 8;
export const HYPERCORE_USDC_ADDRESS: Hex = '0x00000000000000000000000000000000';

export const PERPS_CURRENCY = 'usd';
export const PERPS_MINIMUM_DEPOSIT = 0.01;
export const ARBITRUM_USDC = {
  address: '0xaf88d065e77c8cC2239327C5EDb3A432268e5831',
  decimals: USDC_DECIMALS,
  name: 'USD Coin',
  symbol: 'USDC',
} as const;

export const PREDICT_CURRENCY = 'usd';
export const PREDICT_MINIMUM_DEPOSIT = 0.01;
export const POLYGON_USDCE = {
  address: '0x2791Bca1f2de4661ED88A30C99A7a9449Aa84174',
  decimals: USDC_DECIMALS,
  name: 'USD Coin (PoS)',
  symbol: 'USDC.e',
} as const;
export const POLYGON_PUSD = {
  address: '0xC011a7E12a19f7B1f670d46F03B03f3342E82DFB',
  decimals: USDC_DECIMALS,
  name: 'Polymarket USD',
  symbol: 'pUSD',
} as const;

export const ARBITRUM_USDC_ADDRESS: Hex = ARBITRUM_USDC.address;
export const POLYGON_USDCE_ADDRESS: Hex = POLYGON_USDCE.address;
export const POLYGON_PUSD_ADDRESS: Hex = POLYGON_PUSD.address;

export const PERPS_DEPOSIT_TYPES: readonly TransactionType[] = [
  TransactionType.perpsDeposit,
  TransactionType.perpsDepositAndOrder,
];

/** The two forms of a token's address: the Relay API's, and the one in the wallet's own token data. */
export const TokenAddressTarget = { Relay: 'relay', Nembra: 'nembra' } as const;
export type TokenAddressTarget = (typeof TokenAddressTarget)[keyof typeof TokenAddressTarget];

export const SLIP44_COIN_TYPE_BY_CHAIN: Readonly<Record<Hex, number>> = Object.fromEntries(
  Object.entries(NATIVE_ASSETS).flatMap(([chainId, { assetId }]) => {
    const { namespace, reference } = parseCaipChainId(chainId as `${string}:${string}`);
    return namespace === 'eip155' ? [[toHex(Number(reference)), Number(assetId.split('/slip44:')[1])]] : [];
  }),
);

const STABLECOINS: Readonly<Record<Hex, readonly Hex[]>> = {
  [CHAIN_ID_MAINNET]: ['0xa0b86991c6218b36c1d19d4a2e9eb0ce3606eb48', '0xdac17f958d2ee523a2206206994597c13d831ec7'],
  [CHAIN_ID_ARBITRUM]: ['0xaf88d065e77c8cc2239327c5edb3a432268e5831'],
  [CHAIN_IDS.TIVRA_MAINNET]: [
    '0x176211869ca2b568f2a7d4ee941e073a821ee1ff',
    '0xa219439258ca9da29e9cc4ce5596924745e12b93',
  ],
  [CHAIN_ID_POLYGON]: ['0x2791bca1f2de4661ed88a30c99a7a9449aa84174', '0xc011a7e12a19f7b1f670d46f03b03f3342e82dfb'],
};

/**
 * Tokens that count as one dollar, by chain, in lower case, with kUSD where it is deployed. The flag `stableTokens`
 * replaces the whole table.
 */
export const listStablecoins = (kusdAddresses: Readonly<Record<Hex, Hex>>): Readonly<Record<Hex, readonly Hex[]>> =>
  Object.fromEntries(
    Object.entries(STABLECOINS).map(([chainId, tokens]) => {
      const kusd = kusdAddresses[chainId as Hex]?.toLowerCase() as Hex | undefined;
      return [chainId, kusd ? [kusd, ...tokens] : tokens];
    }),
  );

/** Transaction types that only a quote can execute. */
export const QUOTE_REQUIRED_TRANSACTION_TYPES: readonly TransactionType[] = [
  TransactionType.kusdConversion,
  TransactionType.auxiliaryFunds,
];

/** Types that can also be paid directly with the required token, which needs no quote. */
export const PAY_TOKEN_REQUIRED_TRANSACTION_TYPES: readonly TransactionType[] = [
  ...PERPS_DEPOSIT_TYPES,
  TransactionType.predictDeposit,
  TransactionType.predictDepositAndOrder,
  TransactionType.moneyAccountDeposit,
];

/** Types that deliver tokens, which a quote can convert on the way. */
export const POST_QUOTE_TRANSACTION_TYPES: readonly TransactionType[] = [
  TransactionType.perpsWithdraw,
  TransactionType.predictWithdraw,
  TransactionType.moneyAccountWithdraw,
];
