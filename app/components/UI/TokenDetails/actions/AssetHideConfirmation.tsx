import { type BottomSheetRef, Button, ButtonRow, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import type { RouteParams } from '~/navigation/routes';
import { goBackIfFocused, useParams } from '~/util/navigation/navUtils';
import { MoreTokenActionsMenuTestIds } from '../testIds';

export function AssetHideConfirmation() {
  const navigation = useNavigation();
  const { onConfirm } = useParams<RouteParams['AssetHideConfirmation']>();
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet
      ref={sheet}
      title={strings('asset_details.hide.title')}
      goBack={() => goBackIfFocused(navigation)}
      footer={
        <ButtonRow>
          <Button isFullWidth variant="secondary" onPress={() => sheet.current?.onCloseBottomSheet()}>
            {strings('wallet.hide_token.cancel')}
          </Button>
          <Button
            isFullWidth
            onPress={() => sheet.current?.onCloseBottomSheet(onConfirm)}
            testID={MoreTokenActionsMenuTestIds.CONFIRM_REMOVAL}
          >
            {strings('wallet.hide_token.confirm')}
          </Button>
        </ButtonRow>
      }
    >
      <Text color={TextColor.TextAlternative}>{strings('asset_details.hide.description')}</Text>
    </TitledSheet>
  );
}
