import { NATIVE_ASSETS, parseCaipAssetType } from '@nembra/primitives';

const ETHER = 60;

/** Coins of test networks use the symbols of real ones, and share one coin type. */
const TEST_COIN_TYPE = 1;

const COIN_TYPES_BY_SYMBOL: ReadonlyMap<string, number> = new Map(
  Object.values(NATIVE_ASSETS)
    .map(({ symbol, assetId }) => [symbol, Number(parseCaipAssetType(assetId).assetReference)] as const)
    .filter(([, coinType]) => coinType !== TEST_COIN_TYPE),
);

/** Provides SLIP-44 coin types, which the ids of native assets end in. */
export const Slip44Service = {
  /** The coin type of an EVM chain's native coin, by decimal chain id. */
  async getEvmSlip44(chainId: number): Promise<number> {
    const native = NATIVE_ASSETS[`eip155:${chainId}`];
    return native ? Number(parseCaipAssetType(native.assetId).assetReference) : ETHER;
  },

  getSlip44BySymbol(symbol: string): number | undefined {
    return COIN_TYPES_BY_SYMBOL.get(symbol);
  },
};
