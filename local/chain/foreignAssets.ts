import { BtcScope, NATIVE_ASSETS, type NativeAsset, SolScope, TrxScope, XlmScope } from '@nembra/primitives';

const CIRCLE_ON_SOLANA = 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v';
const TETHER_ON_TRON = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';
const CIRCLE_ON_STELLAR = 'GA5ZSEJYB37JRC5AVCIA5MOP4RHTM335X2KGX3IHOJAPP5RE34K4KZVN';

/** Coins and tokens of the non-EVM chains. */
export const foreignAssets = {
  btc: NATIVE_ASSETS[BtcScope.Mainnet]!,
  sol: NATIVE_ASSETS[SolScope.Mainnet]!,
  solanaDollar: {
    assetId: `${SolScope.Mainnet}/token:${CIRCLE_ON_SOLANA}`,
    address: CIRCLE_ON_SOLANA,
    symbol: 'USDC',
    name: 'USD Coin',
    decimals: 6,
  },
  trx: NATIVE_ASSETS[TrxScope.Mainnet]!,
  tronDollar: {
    assetId: `${TrxScope.Mainnet}/trc20:${TETHER_ON_TRON}`,
    address: TETHER_ON_TRON,
    symbol: 'USDT',
    name: 'Tether USD',
    decimals: 6,
  },
  xlm: NATIVE_ASSETS[XlmScope.Pubnet]!,
  stellarDollar: {
    assetId: `${XlmScope.Pubnet}/asset:USDC-${CIRCLE_ON_STELLAR}`,
    address: CIRCLE_ON_STELLAR,
    symbol: 'USDC',
    name: 'USD Coin',
    decimals: 7,
  },
} as const satisfies Record<string, NativeAsset & { address?: string }>;
