import { ApprovalType } from '@nembra/primitives';
import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { KestlyticsEvents } from '~/core/Analytics';
import { selectUseTransactionSimulations } from '~/selectors/transactionSimulations';
import { useAnalytics } from '~/util/analytics';
import { getSignatureDecodingEventProps } from '../typedData/getSignatureDecodingEventProps';
import { useSignatureRequest } from './useSignatureRequest';
import { useTransactionMetadataRequest } from './useTransactionMetadataRequest';

export function useConfirmationMetricEvents() {
  const { trackEvent, createEventBuilder } = useAnalytics();
  const transaction = useTransactionMetadataRequest();
  const signature = useSignatureRequest();
  const { type } = transaction ?? {};
  const { chainId } = transaction ?? signature ?? {};
  const signatureType = signature?.type;
  const { decodingData, decodingLoading } = signature?.type === ApprovalType.EthSignTypedData ? signature : {};
  const isDecodingEnabled = useSelector(selectUseTransactionSimulations);
  const trackPageViewedEvent = useCallback(() => {
    const event = createEventBuilder(KestlyticsEvents.CONFIRMATION_SCREEN_VIEWED);
    const properties = signatureType
      ? {
          signature_type: signatureType,
          ...getSignatureDecodingEventProps(decodingData, decodingLoading, isDecodingEnabled),
        }
      : { transaction_type: type };
    trackEvent(event.addProperties({ ...properties, chain_id: chainId }).build());
  }, [trackEvent, createEventBuilder, type, chainId, signatureType, decodingData, decodingLoading, isDecodingEnabled]);
  return { trackPageViewedEvent };
}
