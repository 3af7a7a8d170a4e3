import { ControllerEventToastBridge } from '~/components/UI/ControllerEventToastBridge';
import { useQuickBuyToastRegistrations } from './useQuickBuyToastRegistrations';

export function QuickBuyToasts() {
  return <ControllerEventToastBridge registrations={useQuickBuyToastRegistrations()} />;
}
