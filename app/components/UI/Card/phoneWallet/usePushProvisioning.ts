import type { CardDetails, CardProviderId } from '@nembra/card-controller';
import { useEffect, useRef, useState } from 'react';
import { strings } from '~/locales/i18n';
import type { PhoneWalletAddress } from '~/platform/phone-wallet';
import type { AnalyticsProperties } from '~/util/analytics';
import { CardActions } from '~/util/card';
import { trackCardEvent } from '../util/trackCardButton';
import {
  ProvisioningError,
  ProvisioningErrorCode,
  type ProvisioningResult,
  type PushProvisioningService,
  unknownProvisioningError,
} from './PushProvisioningService';

export type PushProvisioningStatus = 'idle' | 'checking_eligibility' | 'provisioning' | 'success' | 'error';

type PushProvisioningOptions = {
  service: PushProvisioningService;
  cardDetails: CardDetails | null;
  /** Called when the user starts, because the address is personal data. */
  getUserAddress(): Promise<PhoneWalletAddress | undefined>;
  providerId: CardProviderId | null;
  onSuccess?(result: Extract<ProvisioningResult, { status: 'success' }>): void;
  onError?(error: ProvisioningError): void;
  onCancel?(): void;
};

/** Handles one attempt to add the card to the phone's wallet. The first reported result counts. */
export function usePushProvisioning(options: PushProvisioningOptions) {
  const { service } = options;
  const latest = useRef(options);
  latest.current = options;
  const [status, setShownStatus] = useState<PushProvisioningStatus>('idle');
  const [error, setError] = useState<ProvisioningError>();
  const current = useRef<PushProvisioningStatus>('idle');
  const setStatus = (next: PushProvisioningStatus) => {
    current.current = next;
    setShownStatus(next);
  };

  const track = (name: Parameters<typeof trackCardEvent>[0], properties?: AnalyticsProperties) => {
    const { providerId } = latest.current;
    const shared = { card_provider_id: providerId, wallet_type: service.wallet.walletType };
    trackCardEvent(name, providerId, { ...shared, ...properties });
  };
  const succeed = (tokenId: string | undefined) => {
    setStatus('success');
    track('CARD_PUSH_PROVISIONING_COMPLETED', { token_id: tokenId });
    latest.current.onSuccess?.({ status: 'success', tokenId });
  };
  const fail = (failure: ProvisioningError | undefined, properties?: AnalyticsProperties) => {
    setStatus('error');
    setError(failure);
    track('CARD_PUSH_PROVISIONING_FAILED', { error_code: failure?.code, ...properties });
    if (failure) latest.current.onError?.(failure);
  };
  const steps = useRef({ succeed, setStatus });
  steps.current = { succeed, setStatus };

  useEffect(
    () =>
      service.wallet.addActivationListener(({ status: activation, tokenId }) => {
        if (current.current !== 'provisioning') return;
        if (activation === 'activated') return steps.current.succeed(tokenId);
        steps.current.setStatus('idle');
        latest.current.onCancel?.();
      }),
    [service],
  );

  async function initiateProvisioning(): Promise<ProvisioningResult> {
    setStatus('checking_eligibility');
    setError(undefined);
    track('CARD_BUTTON_CLICKED', { action: CardActions.ADD_TO_WALLET_BUTTON });
    track('CARD_PUSH_PROVISIONING_STARTED');
    const { cardDetails, getUserAddress } = latest.current;
    try {
      const userAddress = cardDetails ? await getUserAddress() : undefined;
      if (!cardDetails || !userAddress) {
        const text = strings('card.push_provisioning.error_invalid_card_data');
        const failure = new ProvisioningError(ProvisioningErrorCode.INVALID_CARD_DATA, text);
        setStatus('error');
        setError(failure);
        return { status: 'error', error: failure };
      }
      setStatus('provisioning');
      const result = await service.initiateProvisioning({ cardDetails, userAddress });
      // The wallet's listener may have reported the result already.
      if (current.current !== 'provisioning') return result;
      if (result.status === 'success') succeed(result.tokenId);
      else if (result.status === 'error') fail(result.error);
      else {
        setStatus('idle');
        track('CARD_PUSH_PROVISIONING_CANCELED');
        latest.current.onCancel?.();
      }
      return result;
    } catch (failure) {
      const mapped = failure instanceof ProvisioningError ? failure : unknownProvisioningError(failure);
      fail(mapped);
      return { status: 'error', error: mapped };
    }
  }

  return { status, error, initiateProvisioning };
}
