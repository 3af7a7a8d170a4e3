/*
 * Picks the confirmation layout for a kUSD conversion from the route: the max-conversion view when
 * forceBottomSheet is set, otherwise the view that asks for an amount.
 */
import type { ConfirmationParams } from '~/screens/Confirmations';
import { useParams } from '~/util/navigation/navUtils';
import { KusdConversionInfo } from './KusdConversionInfo';
import { KusdMaxConversionInfo } from './KusdMaxConversionInfo';
import { useKusdConversionConfirmationMetrics } from './useKusdConversionConfirmationMetrics';

export function KusdConversionInfoRoot() {
  const { params } = useParams<ConfirmationParams>();
  // Called before the choice, so both layouts feed the metrics.
  useKusdConversionConfirmationMetrics();
  return params?.forceBottomSheet ? <KusdMaxConversionInfo /> : <KusdConversionInfo />;
}
