import { Button, Dialog, Icon, IconSize } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import { createNavigationDetails, goBackIfFocused, useParams } from '~/util/navigation/navUtils';

const { CARD } = RouteNames;

export const createConfirmModalNavDetails = createNavigationDetails(CARD.MODALS.ID, CARD.MODALS.CONFIRM_MODAL);

/** Tells something that leads on. Whichever way it is left, one of the two ways on is taken, and only once. */
export function ConfirmModal() {
  const navigation = useNavigation();
  const { title, description, icon, confirmAction, onClose } =
    useParams<RouteParams[typeof CARD.MODALS.CONFIRM_MODAL]>();
  const isLeft = useRef(false);
  const leaveWith = (goOn: (() => void) | undefined) => () => {
    if (isLeft.current) return;
    isLeft.current = true;
    goBackIfFocused(navigation);
    goOn?.();
  };

  return (
    <Dialog title={title} description={description} onDismiss={leaveWith(onClose)}>
      {icon && <Icon name={icon} size={IconSize.Xl} />}
      <Button size="lg" isFullWidth onPress={leaveWith(confirmAction.onPress)}>
        {confirmAction.label}
      </Button>
    </Dialog>
  );
}
