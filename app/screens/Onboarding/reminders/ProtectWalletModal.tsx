import {
  AvatarIcon,
  AvatarIconSeverity,
  Box,
  ButtonVariant,
  Text,
  TextButton,
  TextColor,
  TextVariant,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { protectWalletModalNotVisible } from '~/actions/user';
import { BottomSheet, type BottomSheetRef } from '~/component-library/components/BottomSheets/BottomSheet';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { HelpLinks } from '~/constants/urls';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { RootState } from '~/store/types';
import { openHelpLink } from '~/util/openHelpLink';
import { ProtectWalletModalSelectorsIDs as IDs } from '../testIds';
import { openBackup } from './openBackup';

const selectIsAsked = ({ user }: RootState) => user.protectWalletModalVisible && !user.seedphraseBackedUp;

/** Asks for a backup when a deposit is expected. `protectWalletModalVisible()` opens it. */
export function ProtectWalletModal() {
  const navigation = useNavigation<NavigationReference>();
  const dispatch = useDispatch();
  const sheet = useRef<BottomSheetRef>(null);
  if (!useSelector(selectIsAsked)) return null;

  const title = strings('protect_your_wallet.title');
  return (
    <BottomSheet
      isScrollable
      ref={sheet}
      shouldNavigateBack={false}
      onClose={() => dispatch(protectWalletModalNotVisible())}
      accessibilityLabel={title}
      testID={IDs.CONTAINER}
    >
      <Box twClassName="items-center gap-3 px-6 pt-6">
        <AvatarIcon size="xl" iconName="SecurityKey" severity={AvatarIconSeverity.Danger} />
        <Text variant={TextVariant.HeadingSm} accessibilityRole="header" twClassName="text-center">
          {title}
        </Text>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="text-center">
          {strings('protect_your_wallet.description')}
        </Text>
        <TextButton
          twClassName="mb-3"
          onPress={() => openHelpLink(HelpLinks.RECOVERY_PHRASE)}
          testID={IDs.LEARN_MORE_BUTTON}
        >
          {strings('protect_your_wallet.learn_more')}
        </TextButton>
        <NoticeAction
          label={strings('protect_your_wallet.back_up')}
          onPress={() => sheet.current?.onCloseBottomSheet(() => openBackup(navigation))}
          testID={IDs.CONFIRM_BUTTON}
        />
        <NoticeAction
          label={strings('protect_your_wallet.remind_me_later')}
          variant={ButtonVariant.Tertiary}
          onPress={() => sheet.current?.onCloseBottomSheet()}
          testID={IDs.REMIND_ME_LATER_BUTTON}
        />
      </Box>
    </BottomSheet>
  );
}
