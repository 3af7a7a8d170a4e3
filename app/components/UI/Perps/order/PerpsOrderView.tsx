import type { PerpsPosition } from '@nembra/perps-controller';
import { useParams } from '~/util/navigation/navUtils';
import { useLeaveOnSwitch } from '../frame/useLeaveOnSwitch';
import type { ActiveAbTests } from '../frame/usePerpsNavigation';
import { PerpsOrderFormBody } from './PerpsOrderFormBody';
import { PerpsOrderProvider } from './PerpsOrderProvider';
import { useOrderPayTokens } from './useOrderPayTokens';

export type OrderParams = {
  direction?: 'long' | 'short';
  /** The market's symbol. */
  asset?: string;
  amount?: string;
  leverage?: number;
  existingPosition?: PerpsPosition;
  hideTPSL?: boolean;
  defaultSzDecimals?: number;
  defaultMaxLeverage?: number;
  source?: string;
  source_section?: string;
  chartLibrary?: string;
  transactionActiveAbTests?: ActiveAbTests;
};

/** The screen for a new order, paid from the perps balance or with a token of the account. */
export function PerpsOrderView() {
  useLeaveOnSwitch();
  const params = useParams<OrderParams>();
  const { asset, direction, amount, leverage, existingPosition, hideTPSL, source, transactionActiveAbTests } = params;
  const { payToken } = useOrderPayTokens();
  return (
    <PerpsOrderProvider
      initialAsset={asset}
      initialDirection={direction}
      initialAmount={amount}
      initialLeverage={leverage}
      existingPosition={existingPosition}
      hideTPSL={hideTPSL}
      defaultSzDecimals={params.defaultSzDecimals}
      defaultMaxLeverage={params.defaultMaxLeverage}
      payToken={payToken}
    >
      <PerpsOrderFormBody hideTPSL={hideTPSL} source={source} transactionActiveAbTests={transactionActiveAbTests} />
    </PerpsOrderProvider>
  );
}
