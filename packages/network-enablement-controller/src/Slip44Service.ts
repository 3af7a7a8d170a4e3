import { NATIVE_ASSETS, parseCaipAssetType } from '@nembra/primitives';

const ETHER = 60;

/** The coins of test networks bear the symbols of others, and share one number. */
const TEST_COIN_TYPE = 1;

const COIN_TYPES_BY_SYMBOL: ReadonlyMap<string, number> = new Map(
  Object.values(NATIVE_ASSETS)
    .map(({ symbol, assetId }) => [symbol, Number(parseCaipAssetType(assetId).assetReference)] as const)
    .filter(([, coinType]) => coinType !== TEST_COIN_TYPE),
);

/** Tells the coin types of SLIP-44, with which the ids of native assets end. */
export const Slip44Service = {
  /** Of the native coin of an EVM chain, given by its decimal number. */
  async getEvmSlip44(chainId: number): Promise<number> {
    const native = NATIVE_ASSETS[`eip155:${chainId}`];
    return native ? Number(parseCaipAssetType(native.assetId).assetReference) : ETHER;
  },

  getSlip44BySymbol(symbol: string): number | undefined {
    return COIN_TYPES_BY_SYMBOL.get(symbol);
  },
};
