import { type BottomSheetRef, Text, TextColor } from '@nembra/design-system';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { SelectSRP } from '~/components/UI/SRPList';
import { strings } from '~/locales/i18n';
import { SelectSRPBottomSheetTestIds as ids } from './testIds';

export type SelectSRPBottomSheetProps = { onKeyringSelect: (keyringId: string) => void; goBack: () => void };

/** Lets the user choose one of several recovery phrases, each listed with its wallet's name and accounts. */
export function SelectSRPBottomSheet({ onKeyringSelect, goBack }: SelectSRPBottomSheetProps) {
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet
      ref={sheet}
      title={strings('reveal_credential.select_title')}
      goBack={goBack}
      onBack={() => sheet.current?.onCloseBottomSheet()}
      backButtonProps={{ testID: ids.HEADER_BACK_BUTTON }}
    >
      <Text color={TextColor.TextAlternative} twClassName="pb-4">
        {strings('reveal_credential.select_description')}
      </Text>
      <SelectSRP onKeyringSelect={onKeyringSelect} />
    </TitledSheet>
  );
}
