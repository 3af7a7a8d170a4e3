import {
  AvatarIcon,
  type BottomSheetRef,
  Button,
  ButtonRow,
  Text,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { NftDetectionModalSelectorsIDs as ids } from '../testIds';
import { useAllowNftDetection } from './useAllowNftDetection';

/** Asks whether the wallet may find NFTs automatically. */
export function NftAutoDetectionModal() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const sheet = useRef<BottomSheetRef>(null);
  const allow = useAllowNftDetection();

  function decide(isAllowed: boolean): void {
    if (isAllowed) allow();
    if (sheet.current) sheet.current.onCloseBottomSheet();
    else goBack();
  }

  return (
    <TitledSheet
      ref={sheet}
      title={strings('wallet.nfts_autodetection_title')}
      goBack={goBack}
      testID={ids.CONTAINER}
      footer={
        <ButtonRow>
          <Button isFullWidth variant="secondary" onPress={() => decide(false)} testID={ids.CANCEL_BUTTON}>
            {strings('wallet.nfts_autodetection_later')}
          </Button>
          <Button isFullWidth onPress={() => decide(true)} testID={ids.ALLOW_BUTTON}>
            {strings('wallet.nfts_autodetection_cta')}
          </Button>
        </ButtonRow>
      }
    >
      <View style={tw('items-start gap-3 pb-2')}>
        <AvatarIcon iconName="Image" size="xl" />
        <Text color={TextColor.TextAlternative}>{strings('wallet.nfts_autodetection_desc')}</Text>
      </View>
    </TitledSheet>
  );
}
