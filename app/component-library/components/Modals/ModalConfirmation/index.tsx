/*
 * Asks a question in a dialog and hands the answer back through callbacks in the route's params. A
 * caller navigates with the details from `createModalConfirmationNavDetails`, and the screen reads
 * the same params. Both buttons and the dismissal go through `answerWith`, which lets only the
 * first answer count.
 */
import { Button, ButtonRow, ButtonVariant, Dialog } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { type ReactNode, useRef } from 'react';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails, goBackIfFocused, useParams } from '~/util/navigation/navUtils';

export const MODAL_CONFIRMATION_DANGER_BUTTON_ID = 'modal-confirmation-danger-button';
export const MODAL_CONFIRMATION_NORMAL_BUTTON_ID = 'modal-confirmation-normal-button';

export type ModalConfirmationParams = {
  title: string;
  description?: ReactNode;
  onConfirm?: () => void;
  /** Also called when the user closes the screen without an answer. */
  onCancel?: () => void;
  confirmLabel?: string;
  cancelLabel?: string;
  /** For an action that cannot be undone. */
  isDanger?: boolean;
};

export const createModalConfirmationNavDetails = (params: ModalConfirmationParams) =>
  createNavigationDetails(RouteNames.MODAL.ROOT_MODAL_FLOW, RouteNames.MODAL.MODAL_CONFIRMATION)(params);

/**
 * A screen that asks for a confirmation. It closes before it calls the handler, so that the handler can open another
 * screen.
 */
export function ModalConfirmation() {
  const navigation = useNavigation();
  const { title, description, onConfirm, onCancel, confirmLabel, cancelLabel, isDanger } =
    useParams<ModalConfirmationParams>();
  // A ref changes at once, whereas state would wait for the next render and let a quick second
  // press through.
  const isAnswered = useRef(false);

  // Builds the handler for one way out. A double tap on the confirm button calls `onConfirm` once,
  // because the second call finds the flag set.
  const answerWith = (answer?: () => void) => () => {
    if (isAnswered.current) return;
    // Set before the screen closes, so that a dismissal reported during the closing cannot call
    // `onCancel` after `onConfirm`.
    isAnswered.current = true;
    goBackIfFocused(navigation);
    // Without a handler, the answer just closes the screen.
    answer?.();
  };

  return (
    <Dialog title={title} description={description} onDismiss={answerWith(onCancel)}>
      <ButtonRow>
        <Button variant={ButtonVariant.Secondary} size="lg" isFullWidth onPress={answerWith(onCancel)}>
          {cancelLabel ?? strings('controls.cancel')}
        </Button>
        <Button
          size="lg"
          isFullWidth
          isDanger={isDanger}
          onPress={answerWith(onConfirm)}
          testID={isDanger ? MODAL_CONFIRMATION_DANGER_BUTTON_ID : MODAL_CONFIRMATION_NORMAL_BUTTON_ID}
        >
          {confirmLabel ?? strings('controls.confirm')}
        </Button>
      </ButtonRow>
    </Dialog>
  );
}
