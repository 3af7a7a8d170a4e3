import { isFiatDepositAvailable, isHeadlessAllProvidersEnabled } from '@nembra/ramps-controller';
import { useSelector } from 'react-redux';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { selectRemoteFeatureFlagControllerState } from '~/selectors/featureFlagController';
import { selectPaymentMethods, selectProviders } from '~/selectors/rampsController';
import { getTransactionType } from '~/util/pay';
import { useQXPayFiatConfig } from '../state/payState';

/**
 * Whether a card or bank can pay for the transaction. This only reads stored data and sends no requests, because every
 * confirmation calls it.
 */
export function useIsFiatPaymentAvailable(): boolean {
  const type = getTransactionType(useTransactionMetadataRequest());
  const { enabledTransactionTypes } = useQXPayFiatConfig();
  const hasMethods = useSelector(selectPaymentMethods).data.length > 0;
  const hasProvider = useHasFiatProvider();
  return type !== undefined && enabledTransactionTypes.includes(type) && hasMethods && hasProvider;
}

/** Whether a provider's purchase can be completed inside the app. */
export function useHasFiatProvider(): boolean {
  const { data: providers, selected: selectedProvider } = useSelector(selectProviders);
  const allProvidersEnabled = useHeadlessAllProvidersEnabled();
  return isFiatDepositAvailable({ providers, selectedProvider, allProvidersEnabled });
}

export const useHeadlessAllProvidersEnabled = (): boolean =>
  isHeadlessAllProvidersEnabled(useSelector(selectRemoteFeatureFlagControllerState));
