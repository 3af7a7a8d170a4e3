/*
 * Converts the shared ramp data into the countries, tokens, providers and payment methods that the
 * on-ramp API returns. Countries are listed whether served or not, while the other lists are empty
 * for a region without purchases. The quotes also start from the provider list, so a provider
 * filtered out here gets no quote.
 */
import { findRampProvider, findRampRegion, rampAssets, rampPaymentMethods, rampProviders, rampRegions } from '../ramps';

/**
 * Each provider has the same limits in all of these; no amount is converted between currencies.
 */
const CURRENCIES = ['usd', 'eur', 'chf'];

/**
 * Ids are built from lower-case codes as they stand, and only the ISO and state codes are put in
 * upper case: state `ny` of `us` becomes `/regions/us-ny` with the stateId `NY`. A region without
 * states keeps `states` undefined.
 */
export function listCountries() {
  return rampRegions.map(({ code, name, flag, currency, dial, supported, states }) => ({
    id: `/regions/${code}`,
    isoCode: code.toUpperCase(),
    name,
    flag,
    currency,
    phone: { prefix: dial, template: code === 'us' ? '(XXX) XXX-XXXX' : undefined },
    supported,
    states: states?.map((state) => ({
      id: `/regions/${code}-${state.code}`,
      stateId: state.code.toUpperCase(),
      name: state.name,
      supported: state.supported,
    })),
  }));
}

export function listTokens(region: string) {
  if (!isServed(region)) return { topTokens: [], allTokens: [] };
  const allTokens = rampAssets.map(({ assetId, chainId, symbol, name, decimals }) => ({
    assetId,
    chainId: `eip155:${chainId}`,
    symbol,
    name,
    decimals,
    tokenSupported: true,
  }));
  // The top tokens are the first two assets, so the order of `rampAssets` decides which they are.
  return { topTokens: allTokens.slice(0, 2), allTokens };
}

/** The providers for purchases that need no key and quote a price. */
export function listProviders(region: string) {
  if (!isServed(region)) return [];
  return rampProviders
    .filter(({ supported, activationKey, isCustomAction }) => supported.buy && !activationKey && !isCustomAction)
    .map(({ code, name, isNative, payments, minAmount, maxAmount }) => {
      // The limits nest as currency, then payment method, then amounts, as in
      // `limits.fiat.eur[method].minAmount`.
      const limits = Object.fromEntries(payments.map((method) => [method, { minAmount, maxAmount }]));
      return {
        id: `/providers/${code}`,
        name,
        type: isNative ? 'native' : 'aggregator',
        environmentType: 'PRODUCTION',
        description: `${name} sells crypto on this machine.`,
        hqAddress: '1 Local Street',
        links: [
          { name: 'Homepage', url: `https://${code}.example` },
          { name: 'Support', url: `https://${code}.example/support` },
          { name: 'Terms of Service', url: `https://${code}.example/terms` },
        ],
        supportedCryptoCurrencies: Object.fromEntries(rampAssets.map(({ assetId }) => [assetId, true])),
        limits: { fiat: Object.fromEntries(CURRENCIES.map((currency) => [currency, limits])) },
      };
    });
}

/**
 * Without a provider, all payment methods are returned. An unknown provider gives an empty list,
 * not all of them. The result follows the order of `rampPaymentMethods`, not the provider's own.
 */
export function listPayments(region: string, provider?: string) {
  if (!isServed(region)) return [];
  const offered = provider ? (findRampProvider(provider)?.payments ?? []) : rampPaymentMethods.map(({ id }) => id);
  return rampPaymentMethods.filter(({ id }) => offered.includes(id));
}

/**
 * An unknown region counts as not served, so callers need no check of their own.
 */
function isServed(region: string): boolean {
  return findRampRegion(region)?.supported.buy ?? false;
}
