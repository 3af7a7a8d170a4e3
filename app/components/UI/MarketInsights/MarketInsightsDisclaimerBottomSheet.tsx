import { type BottomSheetRef, Button, ButtonSize, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { MarketInsightsSelectorsIDs as ids } from './testIds';

/** What it means that a machine has written something. */
export function MarketInsightsDisclaimerBottomSheet() {
  const { goBack } = useNavigation();
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet
      ref={sheet}
      title={strings('market_insights.disclaimer.title')}
      goBack={goBack}
      testID={ids.DISCLAIMER}
      footer={
        <Button size={ButtonSize.Lg} isFullWidth onPress={() => sheet.current?.onCloseBottomSheet()}>
          {strings('market_insights.disclaimer.close')}
        </Button>
      }
    >
      <Text color={TextColor.TextAlternative}>{strings('market_insights.disclaimer.text')}</Text>
    </TitledSheet>
  );
}
