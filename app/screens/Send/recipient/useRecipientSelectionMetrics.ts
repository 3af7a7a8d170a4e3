import { KestlyticsEvents } from '~/core/Analytics';
import { useAnalytics } from '~/util/analytics';
import { useSendMetricsContext } from '../SendContext';

export type RecipientInputMethod = 'manual' | 'pasted' | 'qr_scan' | 'select_account' | 'select_contact';

export function useRecipientSelectionMetrics() {
  const { trackEvent, createEventBuilder } = useAnalytics();
  const { accountType, chainId, chainIdCaip } = useSendMetricsContext();
  return {
    async captureRecipientSelected(input_method: RecipientInputMethod): Promise<void> {
      const properties = { account_type: accountType, input_method, chain_id: chainId, chain_id_caip: chainIdCaip };
      trackEvent(createEventBuilder(KestlyticsEvents.SEND_RECIPIENT_SELECTED).addProperties(properties).build());
    },
  };
}
