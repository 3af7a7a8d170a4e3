import type { BottomSheetRef } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { View } from 'react-native';
import { useStore } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { RootState } from '~/store/types';
import { ActionRows } from './ActionRows';
import { WalletActionsBottomSheetSelectorsIDs as ids } from './testIds';

/** All that can be done, in one list. */
export function WalletActions() {
  const { navigate, goBack } = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet ref={sheet} title={strings('wallet.actions.title')} goBack={goBack}>
      <View testID={ids.MENU_CONTAINER}>
        <ActionRows onPress={({ open }) => sheet.current?.onCloseBottomSheet(() => open(navigate, store.getState()))} />
      </View>
    </TitledSheet>
  );
}
