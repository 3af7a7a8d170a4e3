import type { CaipAssetType, KeyringAccountType } from '@nembra/primitives';

/** What is known of a token that stands for a real-world asset. Times are date-time texts. */
export type RwaData = {
  instrumentType?: string;
  market?: { nextOpen?: string; nextClose?: string };
  nextPause?: { start?: string | null; end?: string | null };
};

/** A token as lists and screens hand it to each other. */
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
  /** As it is shown. Count with `balanceUnformatted`. */
  balance: string;
  balanceUnformatted?: string;
  balanceFiat?: string;
  isNative?: boolean;
  isETH?: boolean;
  isStaked?: boolean;
  accountType?: KeyringAccountType;
  rwaData?: RwaData;
};

/** What tells one row of a token list from another. */
export type AssetKey = { address: string; chainId: string; isStaked: boolean };
