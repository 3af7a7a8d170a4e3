import { type BottomSheetRef, Button, ButtonRow, Text, TextColor } from '@nembra/design-system';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import type { PredictBuyErrorBannerInfo } from './usePredictBuyError';

type Props = {
  info: PredictBuyErrorBannerInfo;
  /** True while there is no price to buy at. */
  isDisabled: boolean;
  onRetry: () => void;
  onClose: () => void;
};

/** Asks whether to buy at the new price, after the price has moved and nothing was bought. */
export function OrderRetrySheet({ info: { title, description }, isDisabled, onRetry, onClose }: Props) {
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet
      ref={sheet}
      title={title}
      onClose={onClose}
      testID="predict-order-retry-sheet"
      footer={
        <ButtonRow>
          <Button isFullWidth variant="secondary" onPress={() => sheet.current?.onCloseBottomSheet()}>
            {strings('controls.cancel')}
          </Button>
          <Button
            isFullWidth
            isDisabled={isDisabled}
            onPress={() => sheet.current?.onCloseBottomSheet(onRetry)}
            testID="predict-order-retry-button"
          >
            {strings('predict.error.retry')}
          </Button>
        </ButtonRow>
      }
    >
      <Text color={TextColor.TextAlternative}>{description}</Text>
    </TitledSheet>
  );
}
