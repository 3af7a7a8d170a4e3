/*
 * Shapes the shared ramp data into the catalogue of the aggregator's API: regions, networks,
 * currencies, payment methods and providers. Resources are named by path-like ids, which the
 * functions here build and also resolve again. Nothing is stored, so each call derives its answer
 * from the ramp tables. Provider lists depend on the region, the direction and the keys of the
 * request.
 */
import { ZERO_ADDRESS } from '@nembra/primitives';
import {
  findRampRegion,
  type RampAsset,
  type RampProviderEntry,
  rampAssets,
  rampPaymentMethods,
  rampProviders,
  rampRegions,
} from '../ramps';

/**
 * The lower-case codes become the last part of the currency ids; a currency has to be listed here
 * to appear in listFiat.
 */
const FIAT_NAMES = { usd: 'US Dollar', eur: 'Euro', chf: 'Swiss Franc' } as const;
const CUSTOM_ID_MINUTES = 30;

export type Direction = 'buy' | 'sell';

/**
 * '/regions/us-ny' gives 'us-ny'. Text without a slash comes back whole, since lastIndexOf returns
 * -1 and the slice then starts at 0, so bare codes work too.
 */
export const lastStep = (id = '') => id.slice(id.lastIndexOf('/') + 1);

export function listCountries() {
  // A state's id joins both codes with a hyphen, not a slash, so that lastStep returns region and
  // state together.
  return rampRegions.map(({ code, name, flag, currency, supported, states }) => ({
    id: `/regions/${code}`,
    name,
    emoji: flag,
    support: supported,
    currencies: [`/currencies/fiat/${currency}`],
    states: states?.map((state) => ({
      id: `/regions/${code}-${state.code}`,
      name: state.name,
      support: state.supported,
    })),
  }));
}

export function listNetworks() {
  // The map keeps one entry for each chain, however many assets share it; the network name of the
  // last asset wins.
  const chains = new Map(rampAssets.map(({ chainId, network }) => [chainId, network]));
  return [...chains].map(([chainId, network]) => ({
    chainId: String(chainId),
    chainName: network,
    shortName: network,
    active: true,
    nativeTokenSupported: true,
  }));
}

export const listFiat = () =>
  Object.entries(FIAT_NAMES).map(([code, name]) => ({
    id: `/currencies/fiat/${code}`,
    symbol: code.toUpperCase(),
    name,
    decimals: 2,
  }));

/**
 * An asset without a token address gets the zero address, so it still has an id. Lower case is
 * needed because findCrypto compares in lower case.
 */
export const cryptoIdOf = ({ chainId, token = ZERO_ADDRESS }: RampAsset) =>
  `/currencies/crypto/${chainId}/${token.toLowerCase()}`;

export const findCrypto = (id = '') => rampAssets.find((asset) => cryptoIdOf(asset) === id.toLowerCase());

/**
 * The id is in lower case, while address keeps the spelling of the asset table.
 */
export function describeCrypto(asset: RampAsset) {
  const { symbol, name, decimals, chainId, network, token = ZERO_ADDRESS } = asset;
  return {
    id: cryptoIdOf(asset),
    symbol,
    name,
    decimals,
    address: token,
    network: { chainId: String(chainId), shortName: network },
  };
}

export const listPayments = (direction: Direction) =>
  rampPaymentMethods.map(({ id, name, delay }) => ({
    id,
    name,
    delay,
    customAction: false,
    sellEnabled: direction === 'sell' && rampProviders.some((one) => one.supported.sell && one.payments.includes(id)),
  }));

/**
 * The providers that serve a region, without the native one, which the wallet calls itself. Some are listed only for
 * requests with a key.
 */
export function listProviders(region: string, direction: Direction, keys: readonly string[]): RampProviderEntry[] {
  // An unknown region ends here as well and gives an empty list, not an error.
  if (!findRampRegion(region)?.supported[direction]) return [];
  return rampProviders.filter(
    ({ supported, isNative, activationKey }) =>
      supported[direction] && !isNative && (!activationKey || keys.includes(activationKey)),
  );
}

export function describeProvider({ code, name, payments, minAmount, maxAmount, ...provider }: RampProviderEntry) {
  // Each payment method gets the same limits, and listFiat's currencies all share this one object,
  // with no conversion between them.
  const limits = Object.fromEntries(payments.map((payment) => [payment, { minAmount, maxAmount }]));
  // A provider that takes custom ids or opens in the system browser is reached by redirect. The
  // others answer with JSON that holds the address, which openWidget has to match.
  const isRedirecting = provider.takesCustomIds || provider.opensInBrowser;
  return {
    id: `/providers/${code}`,
    name,
    description: `${name} trades crypto on this machine.`,
    logos: {},
    links: [
      { name: 'Homepage', url: `https://${code}.example` },
      { name: 'Support', url: `https://${code}.example/support` },
    ],
    features: {
      buy: {
        redirection: isRedirecting ? 'HTTP_REDIRECTION' : 'JSON_REDIRECTION',
        browser: provider.opensInBrowser ? 'IN_APP_OS_BROWSER' : 'APP_BROWSER',
        ...(provider.takesCustomIds && { orderCustomId: 'GUID', orderCustomIdExpiration: CUSTOM_ID_MINUTES }),
      },
    },
    supportedPaymentMethods: payments.map((id) => ({ id })),
    supportedFiatCurrencies: listFiat().map(({ id }) => ({ id, limits })),
    supportedCryptoCurrencies: rampAssets.map((asset) => ({
      id: cryptoIdOf(asset),
      limits: {},
      translation: asset.symbol,
    })),
  };
}
