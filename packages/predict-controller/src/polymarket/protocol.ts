import type { Hex } from '@nembra/primitives';
import { HASH_ZERO_BYTES32, MATIC_CONTRACTS_V2 } from './contracts';
import { getClobEndpoint, getPolymarketPlatform } from './platform';

/** A version of the venue's trading protocol. */
export type PolymarketProtocol = {
  order: {
    domainVersion: string;
    metadata: Hex;
    /** Names the wallet as the source of the order. Empty when the build has no code. */
    getBuilderCode(): Hex | '';
  };
  transport: { readonly clobBaseUrl: string; clobVersionHeader: string };
  collateral: { tradingToken: Hex; legacyUsdceToken: Hex };
};

export const POLYMARKET_V2_PROTOCOL: PolymarketProtocol = {
  order: {
    domainVersion: '2',
    metadata: HASH_ZERO_BYTES32,
    getBuilderCode: () => getPolymarketPlatform().builderCode ?? '',
  },
  transport: {
    get clobBaseUrl() {
      return getClobEndpoint({ clobVersion: 'v2' });
    },
    clobVersionHeader: '2',
  },
  collateral: {
    tradingToken: MATIC_CONTRACTS_V2.collateral,
    legacyUsdceToken: MATIC_CONTRACTS_V2.legacyCollateral,
  },
};
