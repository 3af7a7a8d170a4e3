import { type BottomSheetRef, Button, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails, useParams } from '~/util/navigation/navUtils';
import { PROCESSING_INFO_MODAL_TEST_IDS } from '../testIds';

export const createProcessingInfoNavDetails = createNavigationDetails(
  RouteNames.MODAL.ROOT_MODAL_FLOW,
  RouteNames.SHEET.RAMPS_PROCESSING_INFO,
);

/** Explains what happens while an order is in progress, and how long it takes. */
export function ProcessingInfoModal() {
  const { isSale, pendingText } = useParams<{ isSale?: boolean; pendingText?: string }>();
  const { goBack } = useNavigation();
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet
      ref={sheet}
      testID={PROCESSING_INFO_MODAL_TEST_IDS.MODAL}
      closeButtonProps={{ testID: PROCESSING_INFO_MODAL_TEST_IDS.CLOSE_BUTTON }}
      title={strings('ramps_order_details.processing_info.title')}
      goBack={goBack}
      footer={
        <Button isFullWidth onPress={() => sheet.current?.onCloseBottomSheet()}>
          {strings('ramps_order_details.processing_info.got_it')}
        </Button>
      }
    >
      <Text color={TextColor.TextAlternative}>
        {strings(`ramps_order_details.processing_info.${isSale ? 'sell' : 'buy'}`)}
      </Text>
      {pendingText ? (
        <Text color={TextColor.TextAlternative} twClassName="pt-3">
          {pendingText}
        </Text>
      ) : null}
    </TitledSheet>
  );
}
