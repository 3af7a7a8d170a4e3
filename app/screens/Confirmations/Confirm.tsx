import { dismissToast } from '@nembra/design-system';
import {
  type NavigationProp,
  type ParamListBase,
  StackActions,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { useCallback, useEffect, useEffectEvent, useRef } from 'react';
import { useBackButton } from '~/hooks/useBackButton';
import { isDappOrigin } from '~/util/origins';
import { ConfirmationFailed } from './ConfirmationFailed';
import { ConfirmWrapped } from './ConfirmWrapped';
import { InfoLoader } from './InfoLoader';
import { RequestErrorBoundary } from './RequestErrorBoundary';
import { navigateToActivityAfterConfirmation } from './routing/navigateToActivityAfterConfirmation';
import { useKusdConfirmNavigation } from './routing/useKusdConfirmNavigation';
import type { ConfirmationParams } from './types';
import { useConfirmActions } from './useConfirmActions';

/** The screen for all transactions and signature requests. It closes when none is left. */
export function Confirm() {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const route = useRoute();
  const { loader, params } = (route.params ?? {}) as ConfirmationParams;
  const {
    request,
    isFirst,
    cancellation,
    isAnswering,
    failure,
    isOver,
    paidFor,
    confirm,
    reject,
    noteAnswer,
    dismissFailure,
  } = useConfirmActions(params);

  const { navigateOnConfirm } = useKusdConfirmNavigation();
  const leave = useEffectEvent(() => {
    // When the lock screen is on top, remove only this screen.
    if (paidFor === 'kusd' && navigation.isFocused()) navigateOnConfirm();
    else if (paidFor && navigation.isFocused()) navigateToActivityAfterConfirmation(navigation);
    else navigation.dispatch({ ...StackActions.pop(), source: route.key, target: navigation.getState().key });
  });
  const isDone = isOver || (!request && !loader && !isAnswering && !failure);
  useEffect(() => {
    if (isDone) leave();
  }, [isDone]);

  const navHandler = useRef<(() => void) | false>(false);
  const onBack = useRef<() => boolean>(undefined);
  onBack.current = () => {
    if (failure) dismissFailure();
    else reject();
    return Boolean(failure || request || isAnswering);
  };
  // Subscribed once: the latest listener runs first, so a sheet that opens later gets the back button before this
  // screen.
  useBackButton(useCallback(() => onBack.current?.() ?? false, []));

  if (failure) return <ConfirmationFailed {...failure} onClose={dismissFailure} />;
  if (!request)
    return (
      <InfoLoader loader={isOver ? undefined : loader} onBack={isOver || isAnswering ? undefined : navigation.goBack} />
    );
  return (
    <RequestErrorBoundary requestId={request.id} onReject={noteAnswer}>
      {isFirst ? <EarlierToastGone /> : null}
      <ConfirmWrapped
        isUnexpected={!isFirst || isDappOrigin(request.origin)}
        cancellation={cancellation}
        maxValueMode={isFirst && params?.maxValueMode === true}
        isAnswering={isAnswering}
        confirm={confirm}
        reject={reject}
        qxPayRequestInProgressNavHandler={navHandler}
      />
    </RequestErrorBoundary>
  );
}

/**
 * Dismisses older toasts, which could cover the requester or the amount. The result of one request stays visible over
 * the next, and so does the reason why a request could not be drawn: this component is not drawn then.
 */
function EarlierToastGone() {
  useEffect(() => {
    // Wait until payment notifications have withdrawn themselves, to return later. Dismissed, they would be lost.
    const timer = setTimeout(dismissToast);
    return () => clearTimeout(timer);
  }, []);
  return null;
}
