import { SWAPS_HAPTICS_AB_KEY, SWAPS_HAPTICS_EXPOSURE_METADATA, SWAPS_HAPTICS_VARIANTS } from '~/core/ABTests';
import { useABTest } from '~/hooks/useABTest';

/** Whether the phone vibrates at the steps of a trade. */
export const useSwapHaptics = (): boolean =>
  useABTest(SWAPS_HAPTICS_AB_KEY, SWAPS_HAPTICS_VARIANTS, SWAPS_HAPTICS_EXPOSURE_METADATA).variant.enableSwapHaptics;
