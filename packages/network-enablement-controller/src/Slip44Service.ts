import { CHAIN_IDS, type Hex, toHex } from '@nembra/primitives';

const ETHER = 60;
const TEST_COIN = 1;

/** The coin types of EVM chains whose native coin is not ether. */
const COIN_TYPES: Readonly<Record<Hex, number>> = {
  [CHAIN_IDS.AVAXCCHAIN]: 9005,
  [CHAIN_IDS.BSC]: 714,
  [CHAIN_IDS.CELO]: 52752,
  [CHAIN_IDS.FANTOM]: 1007,
  [CHAIN_IDS.GNOSIS]: 700,
  [CHAIN_IDS.HYPER_EVM]: 2457,
  [CHAIN_IDS.MONAD]: 268435779,
  [CHAIN_IDS.POLYGON]: 966,
  [CHAIN_IDS.SEI]: 19000118,
  ...Object.fromEntries(
    [
      CHAIN_IDS.BASE_SEPOLIA,
      CHAIN_IDS.BSC_TESTNET,
      CHAIN_IDS.GOERLI,
      CHAIN_IDS.HOODI,
      CHAIN_IDS.MANTLE_SEPOLIA,
      CHAIN_IDS.MEGAETH_TESTNET,
      CHAIN_IDS.MEGAETH_TESTNET_V2,
      CHAIN_IDS.MONAD_TESTNET,
      CHAIN_IDS.MUMBAI,
      CHAIN_IDS.OPTIMISM_SEPOLIA,
      CHAIN_IDS.POLYGON_AMOY,
      CHAIN_IDS.SCROLL_SEPOLIA,
      CHAIN_IDS.SEPOLIA,
      CHAIN_IDS.TIVRA_GOERLI,
      CHAIN_IDS.TIVRA_SEPOLIA,
    ].map((chainId) => [chainId, TEST_COIN]),
  ),
};

const COIN_TYPES_BY_SYMBOL: Readonly<Record<string, number>> = {
  AVAX: 9005,
  BNB: 714,
  BTC: 0,
  CELO: 52752,
  ETH: ETHER,
  HYPE: 2457,
  MON: 268435779,
  POL: 966,
  SEI: 19000118,
  SOL: 501,
  TRX: 195,
  XLM: 148,
};

/** Tells the coin types of SLIP-44, with which the ids of native assets end. */
export const Slip44Service = {
  /** Of the native coin of an EVM chain, given by its decimal number. */
  async getEvmSlip44(chainId: number): Promise<number> {
    return COIN_TYPES[toHex(chainId)] ?? ETHER;
  },

  getSlip44BySymbol(symbol: string): number | undefined {
    return Object.hasOwn(COIN_TYPES_BY_SYMBOL, symbol) ? COIN_TYPES_BY_SYMBOL[symbol] : undefined;
  },
};
