import { type BottomSheetRef, Button, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { goBackIfFocused } from '~/util/navigation/navUtils';
import {
  BatchSellMinimumReceivedInfoModalSelectorsIDs,
  BatchSellNetworkFeeInfoModalSelectorsIDs,
  BatchSellPriceImpactInfoModalSelectorsIDs,
} from '../testIds';

type InfoSheetProps = {
  title: string;
  text: string;
  ids: { SHEET: string; CLOSE_BUTTON: string; DESCRIPTION: string; BACK_BUTTON?: string };
};

function InfoSheet({ title, text, ids }: InfoSheetProps) {
  const navigation = useNavigation();
  const sheet = useRef<BottomSheetRef>(null);
  const close = () => sheet.current?.onCloseBottomSheet();
  return (
    <TitledSheet
      ref={sheet}
      title={title}
      goBack={() => goBackIfFocused(navigation)}
      // Shown over the sheet that opened it.
      onBack={ids.BACK_BUTTON ? close : undefined}
      backButtonProps={{ testID: ids.BACK_BUTTON }}
      closeButtonProps={{ testID: ids.CLOSE_BUTTON }}
      testID={ids.SHEET}
      footer={
        <Button isFullWidth onPress={close}>
          {strings('bridge.got_it')}
        </Button>
      }
    >
      <Text color={TextColor.TextAlternative} testID={ids.DESCRIPTION}>
        {text}
      </Text>
    </TitledSheet>
  );
}

export const BatchSellNetworkFeeInfoModal = () => (
  <InfoSheet
    title={strings('batch_sell.network_fee')}
    text={strings('batch_sell.info.network_fee')}
    ids={BatchSellNetworkFeeInfoModalSelectorsIDs}
  />
);

export const BatchSellMinimumReceivedInfoModal = () => (
  <InfoSheet
    title={strings('batch_sell.minimum')}
    text={strings('batch_sell.info.minimum')}
    ids={BatchSellMinimumReceivedInfoModalSelectorsIDs}
  />
);

export const BatchSellPriceImpactInfoModal = () => (
  <InfoSheet
    title={strings('batch_sell.high_impact')}
    text={strings('batch_sell.info.price_impact')}
    ids={BatchSellPriceImpactInfoModalSelectorsIDs}
  />
);
