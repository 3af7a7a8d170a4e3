import { type BottomSheetRef, Button, ButtonVariant, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { REWARDS_VIEW_SELECTORS as ids } from '../testIds';

type Params = RouteParams[typeof RouteNames.MODAL.REWARDS_BOTTOM_SHEET_MODAL];

/** Shows a message or a question, with buttons. */
export function RewardsBottomSheetModal() {
  const { goBack } = useNavigation();
  const { title, description, confirmAction, cancelLabel, onCancel } = useParams<Params>();
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet
      ref={sheet}
      title={title}
      goBack={goBack}
      footer={
        <>
          <Button
            isFullWidth
            variant={confirmAction.variant}
            isDanger={confirmAction.isDanger}
            // A screen that opened before the sheet has closed would be closed instead of it.
            onPress={() => sheet.current?.onCloseBottomSheet(confirmAction.onPress)}
            testID={ids.SHEET_CONFIRM}
          >
            {confirmAction.label}
          </Button>
          {cancelLabel ? (
            <Button
              isFullWidth
              variant={ButtonVariant.Secondary}
              onPress={() => sheet.current?.onCloseBottomSheet(onCancel)}
              testID={ids.SHEET_CANCEL}
            >
              {cancelLabel}
            </Button>
          ) : null}
        </>
      }
    >
      <Text color={TextColor.TextAlternative}>{description}</Text>
    </TitledSheet>
  );
}
