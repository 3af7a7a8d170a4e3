import type { CaipAssetType, KeyringAccountType } from '@nembra/primitives';

/** Details of a token that represents a real-world asset. Times are ISO date-time strings. */
export type RwaData = {
  instrumentType?: string;
  market?: { nextOpen?: string; nextClose?: string };
  nextPause?: { start?: string | null; end?: string | null };
};

/** A token as it is passed between lists and screens. */
export type TokenI = {
  /** The contract's address on EVM chains, `getNativeTokenAddress` for their coins, else the CAIP-19 id. */
  address: string;
  /** Hex for EVM chains, else CAIP-2. */
  chainId?: string;
  caipAssetId?: CaipAssetType;
  symbol: string;
  ticker?: string;
  name: string;
  decimals: number;
  image?: string;
  logo?: string;
  aggregators?: string[];
  /** Formatted for display. Use `balanceUnformatted` for calculations. */
  balance: string;
  balanceUnformatted?: string;
  balanceFiat?: string;
  isNative?: boolean;
  isETH?: boolean;
  isStaked?: boolean;
  accountType?: KeyringAccountType;
  rwaData?: RwaData;
};

/** Identifies a row of a token list. */
export type AssetKey = { address: string; chainId: string; isStaked: boolean };
