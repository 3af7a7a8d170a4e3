import type { AccountWalletObject } from '@nembra/account-tree-controller';
import {
  AvatarIcon,
  type BottomSheetRef,
  Icon,
  IconColor,
  IconSize,
  ListItem,
  Text,
  TextColor,
} from '@nembra/design-system';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { SelectSRPBottomSheetTestIds as ids } from './testIds';

export type SelectSRPBottomSheetProps = {
  wallets: readonly AccountWalletObject[];
  onKeyringSelect: (keyringId: string | undefined) => void;
  goBack: () => void;
};

/** Asks which of several recovery phrases is meant. Each is known by its wallet and its accounts. */
export function SelectSRPBottomSheet({ wallets, onKeyringSelect, goBack }: SelectSRPBottomSheetProps) {
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet
      ref={sheet}
      title={strings('reveal_credential.select_title')}
      goBack={goBack}
      onBack={() => sheet.current?.onCloseBottomSheet()}
      backButtonProps={{ testID: ids.HEADER_BACK_BUTTON }}
    >
      <Text color={TextColor.TextAlternative} twClassName="pb-2">
        {strings('reveal_credential.select_description')}
      </Text>
      {wallets.map(({ id, metadata, groups }) => (
        <ListItem
          key={id}
          avatar={<AvatarIcon iconName="Wallet" />}
          title={metadata.name}
          description={Object.values(groups)
            .map((group) => group.metadata.name)
            .join(', ')}
          endAccessory={<Icon name="ArrowRight" size={IconSize.Sm} color={IconColor.IconAlternative} />}
          onPress={() => onKeyringSelect(metadata.entropy?.id)}
        />
      ))}
    </TitledSheet>
  );
}
