import type { Country, CryptoCurrency, FiatCurrency, PaymentMethod } from '@nembra/on-ramp-sdk';
import { type CaipChainId, formatAddressToAssetId } from '@nembra/primitives';
import { createContext, type ReactNode, useCallback, useContext, useMemo, useState } from 'react';
import { useSelector } from 'react-redux';
import { setFiatOrdersPaymentMethodAgg } from '~/actions/fiatOrders';
import { useRampAccountAddress, useRampsUserRegion } from '~/components/UI/Ramp';
import { useThunkDispatch } from '~/hooks/useThunkDispatch';
import { RampType } from '~/reducers/fiatOrders';
import type { RootState } from '~/store/types';
import { AppLogger } from '~/util/logger';
import {
  getCaipChainIdFromCryptoCurrency,
  getEvmHexChainId,
  type RampIntent,
  resolveRampControllerAssetId,
} from '~/util/ramps';
import { useRampSdkMethod } from './useRampSdkMethod';

/** The user's choices in a purchase or a sale, with the available options. */
export type RampSDK = {
  rampType: RampType;
  isBuy: boolean;
  isSell: boolean;
  countries: readonly Country[];
  selectedRegion: Country | null;
  setSelectedRegion(region: Country): void;
  isRegionServed: boolean;
  paymentMethods: readonly PaymentMethod[];
  selectedPaymentMethodId: string | null;
  setSelectedPaymentMethodId(id: string): void;
  cryptoCurrencies: readonly CryptoCurrency[];
  selectedAsset: CryptoCurrency | null;
  setSelectedAsset(asset: CryptoCurrency): void;
  fiatCurrencies: readonly FiatCurrency[];
  selectedFiatCurrencyId: string | null;
  setSelectedFiatCurrencyId(id: string): void;
  /** The account that sends what is sold, or receives what is bought. */
  selectedAddress: string | null;
  selectedChainId: CaipChainId | null;
  intent: RampIntent | undefined;
  setIntent(change: (intent: RampIntent | undefined) => RampIntent | undefined): void;
  isLoading: boolean;
  error: string | null;
  reload(): void;
};

const Context = createContext<RampSDK | undefined>(undefined);

export function useRampSDK(): RampSDK {
  const sdk = useContext(Context);
  if (!sdk) throw new Error('useRampSDK must be used inside a flow of the aggregator');
  return sdk;
}

/**
 * Holds the choices of one purchase or sale. The payment method is kept after it, and the region applies to the whole
 * wallet.
 */
export function RampSDKProvider({ rampType, children }: { rampType: RampType; children: ReactNode }) {
  const dispatch = useThunkDispatch();
  const isBuy = rampType === RampType.BUY;
  const [intent, setIntent] = useState<RampIntent>();
  const [chosenAsset, setSelectedAsset] = useState<CryptoCurrency>();
  const [chosenFiatId, setSelectedFiatCurrencyId] = useState<string>();

  const [{ data: countries, isFetching: isReadingCountries, error: countriesError }, readCountries] =
    useRampSdkMethod('getCountries');
  const { userRegion, setUserRegion } = useRampsUserRegion();
  const regionCode = userRegion?.regionCode;
  const regions = useMemo(() => [...(countries?.values() ?? [])], [countries]);
  const selectedRegion = useMemo(
    () => findRegion(regions, regionCode && `/regions/${regionCode}`),
    [regions, regionCode],
  );
  const regionId = selectedRegion?.id;

  const [{ data: offer, isFetching: isReadingOffer, error: offerError }, readOffer] = useRampSdkMethod(
    'getCountryCache',
    isBuy ? 'buy' : 'sell',
    regionId,
    NONE,
  );
  const paymentMethods = useMemo(() => [...(offer?.cachedPayments.values() ?? [])], [offer]);
  const fiatCurrencies = useMemo(() => [...(offer?.cachedFiatCurrencies.values() ?? [])], [offer]);
  const cryptoCurrencies = useMemo(() => {
    const offered = [...(offer?.cachedCryptoCurrencies.values() ?? [])];
    // Only EVM tokens can be sold, because this feature cannot send any others.
    return isBuy ? offered : offered.filter(({ network }) => getEvmHexChainId(network.chainId));
  }, [offer, isBuy]);

  const storedMethodId = useSelector((state: RootState) => state.fiatOrders.selectedPaymentMethodAgg);
  const selectedMethod = paymentMethods.find(({ id }) => id === storedMethodId) ?? paymentMethods[0];
  const selectedAsset =
    cryptoCurrencies.find(({ id }) => id === chosenAsset?.id) ??
    findMeantAsset(cryptoCurrencies, intent?.assetId) ??
    cryptoCurrencies[0] ??
    null;
  const ownCurrencies = (selectedRegion && findCountry(regions, selectedRegion.id)?.currencies) ?? NONE;
  const selectedFiat =
    fiatCurrencies.find(({ id }) => id === chosenFiatId) ??
    fiatCurrencies.find(({ symbol }) => symbol.toLowerCase() === intent?.currency?.toLowerCase()) ??
    fiatCurrencies.find(({ id }) => ownCurrencies.includes(id)) ??
    fiatCurrencies[0];
  const selectedChainId = selectedAsset && getCaipChainIdFromCryptoCurrency(selectedAsset);
  const selectedAddress = useRampAccountAddress(selectedChainId ?? undefined);

  const setSelectedRegion = useCallback(
    ({ id }: Country) => {
      // The region is shared by all providers, so store it for the whole wallet.
      setUserRegion(id.slice(id.lastIndexOf('/') + 1)).catch((failure) =>
        AppLogger.error(failure, 'The region could not be changed'),
      );
    },
    [setUserRegion],
  );
  const setSelectedPaymentMethodId = useCallback(
    (id: string) => dispatch(setFiatOrdersPaymentMethodAgg(id)),
    [dispatch],
  );
  const reload = useCallback(
    () => void (countriesError ? readCountries() : readOffer()),
    [countriesError, readCountries, readOffer],
  );

  const sdk: RampSDK = {
    rampType,
    isBuy,
    isSell: !isBuy,
    countries: regions.filter(isServedAtAll),
    selectedRegion,
    setSelectedRegion,
    isRegionServed: selectedRegion?.support?.[isBuy ? 'buy' : 'sell'] !== false,
    paymentMethods,
    selectedPaymentMethodId: selectedMethod?.id ?? null,
    setSelectedPaymentMethodId,
    cryptoCurrencies,
    selectedAsset,
    setSelectedAsset,
    fiatCurrencies,
    selectedFiatCurrencyId: selectedFiat?.id ?? null,
    setSelectedFiatCurrencyId,
    selectedAddress,
    selectedChainId,
    intent,
    setIntent,
    isLoading: isReadingCountries || isReadingOffer,
    error: countriesError ?? offerError,
    reload,
  };
  return <Context.Provider value={sdk}>{children}</Context.Provider>;
}

const NONE: string[] = [];

/** The wallet's region cannot be a country in which nothing is bought or sold, so a choice of it would do nothing. */
const isServedAtAll = ({ support, states = [] }: Country): boolean =>
  [support, ...states.map((state) => state.support)].some((one) => one?.buy || one?.sell);

/** Finds a country, or one of its states, which then includes the country's name. */
function findRegion(countries: readonly Country[], id: string | undefined): Country | null {
  const country = countries.find((one) => one.id === id);
  if (country) return country;
  const owner = findCountry(countries, id);
  const state = owner?.states?.find((one) => one.id === id);
  return owner && state ? { ...state, emoji: owner.emoji, currencies: owner.currencies, states: undefined } : null;
}

const findCountry = (countries: readonly Country[], id: string | undefined): Country | undefined =>
  countries.find((country) => country.id === id || country.states?.some((state) => state.id === id));

function findMeantAsset(assets: readonly CryptoCurrency[], assetId: string | undefined): CryptoCurrency | undefined {
  if (!assetId) return undefined;
  const listed = assets.map((asset) => ({
    asset,
    assetId: formatAddressToAssetId(asset.address ?? '', getCaipChainIdFromCryptoCurrency(asset) ?? undefined),
  }));
  const meant = resolveRampControllerAssetId(assetId, listed);
  return listed.find((one) => one.assetId === meant)?.asset;
}
