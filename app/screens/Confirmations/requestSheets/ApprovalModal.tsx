/*
 * Lays out a sheet with scrolling content above a fixed row of two buttons, and answers the
 * current approval through useCurrentApprovalRequest. Callers pass only what to show and never an
 * approval id, so they must be drawn for the approval that is current. The reject button and the
 * closing of the sheet share one handler, while confirming adds its own handling of failure.
 */
import {
  BottomSheet,
  BottomSheetHeader,
  Button,
  ButtonRow,
  Text,
  TextColor,
  ToastSeverity,
  toast,
  useTailwind,
} from '@nembra/design-system';
import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { strings } from '~/locales/i18n';
import { useCurrentApprovalRequest } from '../request/useCurrentApprovalRequest';
import { ConfirmationSelectorsIDs } from '../testIds';
import { useHold } from '../useHold';

/** A sheet for a request that signs nothing. Closing it in any way rejects the request. */
export function ApprovalModal({
  title,
  description,
  heading,
  children,
}: {
  title: string;
  description?: string;
  /** Replaces the title and its description. */
  heading?: ReactNode;
  children: ReactNode;
}) {
  const tw = useTailwind();
  const { onConfirm, onReject } = useCurrentApprovalRequest();
  // The hold disables only the confirm button; rejecting stays possible throughout.
  const isHeld = useHold();
  // A failed confirmation ends in a toast instead of an unhandled rejection. Nothing here closes
  // the sheet in that case.
  const confirm = () =>
    onConfirm().catch(() => toast({ title: strings('confirm.sheet.failed'), severity: ToastSeverity.Danger }));
  // The title remains the accessibility label even when a heading takes its place on screen.
  return (
    <BottomSheet onClose={onReject} accessibilityLabel={title} testID={ConfirmationSelectorsIDs.APPROVAL_MODAL}>
      {heading ? null : <BottomSheetHeader>{title}</BottomSheetHeader>}
      <ScrollView contentContainerStyle={tw('px-6', heading !== undefined && 'pt-4')}>
        {heading}
        {description ? (
          <Text color={TextColor.TextAlternative} twClassName="pb-2">
            {description}
          </Text>
        ) : null}
        {children}
      </ScrollView>
      <View style={tw('px-6 pt-4')}>
        <ButtonRow>
          <Button
            size="lg"
            variant="secondary"
            isFullWidth
            onPress={onReject}
            testID={ConfirmationSelectorsIDs.CANCEL_BUTTON}
          >
            {strings('confirm.reject')}
          </Button>
          <Button
            size="lg"
            isFullWidth
            isDisabled={isHeld}
            onPress={confirm}
            testID={ConfirmationSelectorsIDs.CONFIRM_BUTTON}
          >
            {strings('confirm.confirm')}
          </Button>
        </ButtonRow>
      </View>
    </BottomSheet>
  );
}
