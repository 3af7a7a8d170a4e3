import { AvatarIcon, type BottomSheetRef, Button, Text, TextColor, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { HelpLinks } from '~/constants/urls';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { AccessRestrictedModalSelectorsIDs as ids } from './testIds';

/** Says that compliance screening blocks this account from the action, and how to contact support. */
export function AccessRestrictedModal({ onClose }: { onClose: () => void }) {
  const tw = useTailwind();
  const sheet = useRef<BottomSheetRef>(null);
  const { navigate } = useNavigation<NavigationReference>();
  const askSupport = () => navigate(...createWebviewNavDetails({ url: HelpLinks.SUPPORT }));

  return (
    <TitledSheet
      ref={sheet}
      testID={ids.BOTTOM_SHEET}
      title={strings('access_restricted.title')}
      titleProps={{ testID: ids.TITLE }}
      onClose={onClose}
      footer={
        <Button
          isFullWidth
          testID={ids.CONTACT_SUPPORT_BUTTON}
          onPress={() => sheet.current?.onCloseBottomSheet(askSupport)}
        >
          {strings('access_restricted.contact_support')}
        </Button>
      }
    >
      <View style={tw('gap-4 pb-2')}>
        <View style={tw('items-start')}>
          <AvatarIcon iconName="Lock" size="xl" />
        </View>
        <Text color={TextColor.TextAlternative} testID={ids.DESCRIPTION}>
          {strings('access_restricted.description')}
        </Text>
      </View>
    </TitledSheet>
  );
}
