/*
 * Reports the opening of the payment method choice at most once per mount of the component that
 * uses the hook. The payload takes the region and method known at that moment, and later changes
 * to them send nothing more.
 */
import { useEffect, useRef } from 'react';
import { useSelector } from 'react-redux';
import { trackEvent } from '~/core/Ramps';
import { selectUserRegion } from '~/selectors/rampsController';

/** Properties of every event about choosing a payment method. */
export const FUNNEL = { ramp_type: 'HEADLESS', location: 'Amount Input' } as const;

export const buildSelectorOpenedPayload = (
  rampSurface: string,
  region: string,
  currentPaymentMethod: string | undefined,
) => ({ ...FUNNEL, ramp_surface: rampSurface, region, current_payment_method: currentPaymentMethod });

/** Tracks once that the choice of a payment method was opened. */
export function useFiatPaymentSelectorMetrics({
  rampSurface,
  currentPaymentMethodId,
}: {
  rampSurface: string | undefined;
  currentPaymentMethodId: string | undefined;
}): void {
  const region = useSelector(selectUserRegion)?.regionCode ?? '';
  const isSent = useRef(false);
  useEffect(() => {
    // Without a surface nothing is marked as sent, so the event can still go out once a surface is
    // given.
    if (!rampSurface || isSent.current) return;
    isSent.current = true;
    const payload = buildSelectorOpenedPayload(rampSurface, region, currentPaymentMethodId);
    trackEvent('RAMPS_PAYMENT_METHOD_SELECTOR_CLICKED', payload);
  }, [rampSurface, region, currentPaymentMethodId]);
}
