import { BottomSheetHeader, Box, Input } from '@nembra/design-system';
import { useRef, useState } from 'react';
import { BottomSheet, type BottomSheetRef } from '~/component-library/components/BottomSheets/BottomSheet';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { strings } from '~/locales/i18n';
import { OtherBottomSheetTestIds as IDs } from './testIds';

const MOST_LETTERS = 100;

/** Lets the user type an answer that is not in the list. The sheet moves up with the keyboard by itself. */
export function OtherBottomSheet({ onDone }: { onDone: (text: string) => void }) {
  const sheet = useRef<BottomSheetRef>(null);
  const [text, setText] = useState('');
  const title = strings('onboarding_questions.other_title');
  return (
    <BottomSheet
      isScrollable
      ref={sheet}
      shouldNavigateBack={false}
      onClose={() => onDone(text.trim())}
      accessibilityLabel={title}
      testID={IDs.BOTTOM_SHEET}
    >
      <BottomSheetHeader>{title}</BottomSheetHeader>
      <Box twClassName="gap-4 px-6 pt-2" testID={IDs.KEYBOARD_OFFSET_CONTAINER}>
        <Input
          accessibilityLabel={title}
          value={text}
          onChangeText={setText}
          maxLength={MOST_LETTERS}
          autoFocus
          onSubmitEditing={() => sheet.current?.onCloseBottomSheet()}
          returnKeyType="done"
          testID={IDs.TEXT_INPUT}
        />
        <NoticeAction
          label={strings('onboarding_questions.done')}
          onPress={() => sheet.current?.onCloseBottomSheet()}
          testID={IDs.DONE_BUTTON}
        />
      </Box>
    </BottomSheet>
  );
}
