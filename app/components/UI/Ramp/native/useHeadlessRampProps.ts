import { useMemo } from 'react';
import { getSession } from '../headless/sessions';

/** Analytics properties that name the feature behind a purchase from the native provider. */
export function useHeadlessRampProps(headlessSessionId?: string) {
  const rampSurface = getSession(headlessSessionId)?.params.rampSurface;
  return useMemo(() => {
    if (!headlessSessionId) {
      return { headlessRampProps: { ramp_type: 'UNIFIED_BUY_2' }, headlessDepositRampProps: { ramp_type: 'DEPOSIT' } };
    }
    const props = { ramp_type: 'HEADLESS', ramp_surface: rampSurface };
    return { headlessRampProps: props, headlessDepositRampProps: props };
  }, [headlessSessionId, rampSurface]);
}
