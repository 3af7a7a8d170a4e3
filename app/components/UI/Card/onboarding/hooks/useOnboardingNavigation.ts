import { CommonActions, useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';
import { forgetOnboardingProgress } from '~/core/Card';
import { type RouteName, RouteNames, type RouteParams } from '~/navigation/routes';

const { CARD } = RouteNames;

/** Navigation between the steps of an application. */
export function useOnboardingNavigation() {
  const navigation = useNavigation();
  return useMemo(() => {
    /** The stack is reset, so that the user cannot go back to earlier steps. */
    const startAt = <Name extends RouteName>(name: Name, params?: RouteParams[Name]) =>
      navigation.dispatch(CommonActions.reset({ index: 0, routes: [{ name, params: params as object | undefined }] }));
    /** Leaves the application for another of the card's screens. */
    const leaveFor = <Name extends RouteName>(name: Name, params?: RouteParams[Name]) =>
      navigation
        .getParent()
        ?.dispatch(CommonActions.reset({ index: 0, routes: [{ name, params: params as object | undefined }] }));
    return {
      startAt,
      leaveFor,
      open: <Name extends RouteName>(name: Name, params?: RouteParams[Name]) =>
        navigation.dispatch(CommonActions.navigate(name, params as object | undefined)),
      goBack: () => navigation.goBack(),
      async startOver() {
        await forgetOnboardingProgress();
        startAt(CARD.ONBOARDING.SIGN_UP);
      },
    };
  }, [navigation]);
}
