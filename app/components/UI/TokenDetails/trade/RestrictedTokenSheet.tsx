import { type BottomSheetRef, Button, Text, TextColor } from '@nembra/design-system';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';

/** Stands in the way of buying what may not be offered here. */
export function RestrictedTokenSheet({ token, onClose }: { token: string; onClose: () => void }) {
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet
      ref={sheet}
      title={strings('security_trust.blocked.title')}
      onClose={onClose}
      footer={
        <Button isFullWidth onPress={() => sheet.current?.onCloseBottomSheet()}>
          {strings('security_trust.blocked.close')}
        </Button>
      }
    >
      <Text color={TextColor.TextAlternative}>{strings('security_trust.blocked.description', { token })}</Text>
    </TitledSheet>
  );
}
