import { NATIVE_ASSETS, parseCaipAssetType } from '@nembra/primitives';

const ETHER = 60;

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
    const native = NATIVE_ASSETS[`eip155:${chainId}`];
    return native ? Number(parseCaipAssetType(native.assetId).assetReference) : ETHER;
  },

  getSlip44BySymbol(symbol: string): number | undefined {
    return Object.hasOwn(COIN_TYPES_BY_SYMBOL, symbol) ? COIN_TYPES_BY_SYMBOL[symbol] : undefined;
  },
};
