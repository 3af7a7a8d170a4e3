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

/** The screen on which everything that moves value or signs is answered. It leaves when no request is left. */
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
    // With the lock screen on top, only this screen may go.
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
  // Subscribed once, so that a sheet which opens later is asked first.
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
 * A toast of before could lie over who asks, or over the amount. One that tells what became of a request stays over the
 * next, and so does the reason why a request could not be drawn: then this is not drawn either.
 */
function EarlierToastGone() {
  useEffect(() => {
    // By then the news of payments have stepped back by themselves, and return later. Dismissed, they would be lost.
    const timer = setTimeout(dismissToast);
    return () => clearTimeout(timer);
  }, []);
  return null;
}
