import { getNativeAssetForChainId, normalizeAssetId } from '@nembra/primitives';
import { payTokens } from '../../chain/payPlaces';
import { tokens } from '../../chain/tokens';

type Support = { buy: boolean; sell: boolean };
const both: Support = { buy: true, sell: true };
const none: Support = { buy: false, sell: false };

export type RampRegion = {
  /** In lower case: "de" or "us-ny". */
  code: string;
  name: string;
  flag: string;
  /** In lower case. */
  currency: string;
  /** The country's dialling code. */
  dial: string;
  supported: Support;
  states?: { code: string; name: string; supported: Support }[];
};

export const rampRegions: readonly RampRegion[] = [
  {
    code: 'us',
    name: 'United States of America',
    flag: '🇺🇸',
    currency: 'usd',
    dial: '+1',
    supported: both,
    states: [
      { code: 'ny', name: 'New York', supported: both },
      { code: 'hi', name: 'Hawaii', supported: none },
    ],
  },
  { code: 'de', name: 'Germany', flag: '🇩🇪', currency: 'eur', dial: '+49', supported: both },
  { code: 'ch', name: 'Switzerland', flag: '🇨🇭', currency: 'chf', dial: '+41', supported: { buy: false, sell: true } },
  { code: 'aq', name: 'Antarctica', flag: '🇦🇶', currency: 'usd', dial: '+672', supported: none },
];

/** Finds the region of a code such as "us-ny". In a country with states, the state decides what is supported. */
export function findRampRegion(code: string): (RampRegion & { state?: string }) | undefined {
  const [countryCode, stateCode] = code.toLowerCase().split('-');
  const country = rampRegions.find((region) => region.code === countryCode);
  const state = country?.states?.find((one) => one.code === stateCode);
  if (!country || (stateCode && country.states && !state)) return undefined;
  return state ? { ...country, state: state.code, supported: state.supported } : country;
}

export type RampAsset = {
  assetId: string;
  chainId: number;
  /** Absent for the chain's own coin. */
  token?: (typeof tokens)[keyof typeof tokens]['address'] | `0x${string}`;
  symbol: string;
  name: string;
  decimals: number;
  /** The providers' name for the chain. */
  network: string;
};

/** All assets on offer. The treasury mints tokens before it delivers them. */
export const rampAssets: readonly RampAsset[] = [
  coinOf(1, 'ethereum'),
  tokenOf(1, 'ethereum', tokens.dollar),
  coinOf(42161, 'arbitrum'),
  coinOf(137, 'polygon'),
  ...payTokens[143]!.map((token) => tokenOf(143, 'monad', token)),
];

export function findRampAsset(assetId: string): RampAsset | undefined {
  const wanted = assetId.toLowerCase();
  return rampAssets.find((asset) => asset.assetId.toLowerCase() === wanted);
}

export const CARD = '/payments/debit-credit-card';
export const BANK_TRANSFER = '/payments/bank-transfer';

/** Times are in minutes. */
export const rampPaymentMethods = [
  { id: CARD, name: 'Debit or credit card', paymentType: 'debit-credit-card', delay: [5, 10] },
  { id: BANK_TRANSFER, name: 'Bank transfer', paymentType: 'bank-transfer', delay: [1440, 2880] },
] as const;

export type RampProviderEntry = {
  /** Used in ids ("/providers/<code>") and for the checkout pages at `http://<code>.checkout.localhost`. */
  code: string;
  name: string;
  supported: Support;
  payments: readonly string[];
  /** In percent of the fiat amount. */
  feePercent: number;
  /** The smallest order, the same number in every currency. */
  minAmount: number;
  maxAmount: number;
  /** Higher is better. */
  reliability: number;
  isNative?: boolean;
  /** Whether its checkout opens in the phone's browser. */
  opensInBrowser?: boolean;
  /** Whether the wallet chooses its order ids, which expire. */
  takesCustomIds?: boolean;
  /** Only the aggregator lists this provider, for requests with this key. */
  activationKey?: string;
  /** Only the aggregator lists this provider: it shows its price only on its own page. */
  isCustomAction?: boolean;
};

export const rampProviders: readonly RampProviderEntry[] = [
  {
    code: 'transak-native',
    name: 'Transak',
    supported: { buy: true, sell: false },
    payments: [CARD, BANK_TRANSFER],
    feePercent: 1,
    minAmount: 5,
    maxAmount: 3000,
    reliability: 90,
    isNative: true,
  },
  {
    code: 'paylane',
    name: 'Paylane',
    supported: { buy: true, sell: false },
    payments: [CARD, BANK_TRANSFER],
    feePercent: 2,
    minAmount: 10,
    maxAmount: 5000,
    reliability: 80,
  },
  {
    code: 'tollgate',
    name: 'Tollgate',
    supported: { buy: true, sell: false },
    payments: [CARD],
    feePercent: 1.5,
    minAmount: 20,
    maxAmount: 2000,
    reliability: 70,
    opensInBrowser: true,
  },
  {
    code: 'hourglass',
    name: 'Hourglass',
    supported: { buy: true, sell: false },
    payments: [CARD],
    feePercent: 2.5,
    minAmount: 10,
    maxAmount: 1000,
    reliability: 60,
    takesCustomIds: true,
  },
  {
    code: 'cashout',
    name: 'Cashout',
    supported: { buy: false, sell: true },
    payments: [BANK_TRANSFER],
    feePercent: 1,
    minAmount: 5,
    maxAmount: 10_000,
    reliability: 75,
  },
  {
    code: 'backroom',
    name: 'Backroom',
    supported: both,
    payments: [CARD],
    feePercent: 0.5,
    minAmount: 1,
    maxAmount: 10_000,
    reliability: 50,
    activationKey: 'open-sesame',
  },
  {
    code: 'palpurse',
    name: 'Palpurse',
    supported: { buy: true, sell: false },
    payments: [CARD],
    feePercent: 3,
    minAmount: 10,
    maxAmount: 1000,
    reliability: 40,
    isCustomAction: true,
  },
];

/** Finds a provider by its code, in upper or lower case, with or without "/providers/". */
export function findRampProvider(id: string): RampProviderEntry | undefined {
  const code = id.replace(/^\/providers\//i, '').toLowerCase();
  return rampProviders.find((provider) => provider.code === code);
}

function coinOf(chainId: number, network: string): RampAsset {
  const { assetId, symbol, name, decimals } = getNativeAssetForChainId(chainId);
  return { assetId, chainId, symbol, name, decimals, network };
}

function tokenOf(
  chainId: number,
  network: string,
  { address, ...token }: { address: `0x${string}`; symbol: string; name: string; decimals: number },
): RampAsset {
  return {
    ...token,
    assetId: normalizeAssetId(`eip155:${chainId}/erc20:${address}`),
    chainId,
    token: address,
    network,
  };
}
