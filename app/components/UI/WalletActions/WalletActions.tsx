/*
 * Shows the wallet actions in a titled bottom sheet. A press closes the sheet first and passes
 * openAction as the closing callback, so the new screen doesn't open on top of it.
 */
import type { BottomSheetRef } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { ActionRows } from './ActionRows';
import { openAction } from './actions';
import { WalletActionsBottomSheetSelectorsIDs as ids } from './testIds';

/** All actions in one list. */
export function WalletActions() {
  const { goBack } = useNavigation();
  // Rows close the sheet through this ref; while it is null, a press does nothing.
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet ref={sheet} title={strings('wallet.actions.title')} goBack={goBack}>
      <View testID={ids.MENU_CONTAINER}>
        <ActionRows onPress={(action) => sheet.current?.onCloseBottomSheet(() => openAction(action))} />
      </View>
    </TitledSheet>
  );
}
