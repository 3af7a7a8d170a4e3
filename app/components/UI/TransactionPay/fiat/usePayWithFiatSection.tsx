/*
 * Builds the section of the payment sheet that lists the methods for paying with money, one row
 * per method, or null when such payment is unavailable or the transaction is a withdrawal.
 * Choosing a row goes through the sheet's close function to the shared payment choice, whose
 * selected method then marks the row.
 */
import { strings } from '~/locales/i18n';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { usePayWithSheet } from '../payWith/PayWithSheetContext';
import type { PayWithSectionConfig } from '../payWith/types';
import { useTransactionPayWithdraw } from '../state/payState';
import { useIsFiatPaymentAvailable } from './availability';
import { describeDelay } from './describeDelay';
import { FiatMethodAvatar } from './FiatMethodAvatar';
import { getFiatFunnelRampSurface } from './getFiatFunnelRampSurface';
import { useFiatPaymentChoice } from './useFiatPaymentChoice';
import { useFiatPaymentSelectorMetrics } from './useFiatPaymentSelectorMetrics';

export function usePayWithFiatSection(): PayWithSectionConfig | null {
  const isAvailable = useIsFiatPaymentAvailable();
  const { isWithdraw } = useTransactionPayWithdraw();
  const { close } = usePayWithSheet();
  const { methods, selectedMethod, chooseMethod } = useFiatPaymentChoice();
  const isOffered = isAvailable && !isWithdraw;
  const rampSurface = getFiatFunnelRampSurface(useTransactionMetadataRequest()?.type);
  // Hooks must run on every render, so this comes before the early return. An undefined surface
  // keeps it silent while the section is not offered.
  useFiatPaymentSelectorMetrics({
    rampSurface: isOffered ? rampSurface : undefined,
    currentPaymentMethodId: selectedMethod?.id,
  });
  if (!isOffered) return null;
  return {
    id: 'fiat',
    title: strings('pay.money'),
    rows: methods.map((method) => {
      const { id, name } = method;
      return {
        id,
        avatar: <FiatMethodAvatar method={method} />,
        title: name,
        description: describeDelay(method),
        isSelected: id === selectedMethod?.id,
        // The choice is passed to close as a callback instead of being made directly on press.
        onPress: () => close(() => chooseMethod(id)),
      };
    }),
  };
}
