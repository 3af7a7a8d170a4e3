import { CommonActions, useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';
import { forgetOnboardingProgress } from '~/core/Card';
import { type RouteName, RouteNames, type RouteParams } from '~/navigation/routes';

const { CARD } = RouteNames;

/** The ways between the steps of an application. */
export function useOnboardingNavigation() {
  const navigation = useNavigation();
  return useMemo(() => {
    /** Nobody comes back to what was before. */
    const startAt = <Name extends RouteName>(name: Name, params?: RouteParams[Name]) =>
      navigation.dispatch(CommonActions.reset({ index: 0, routes: [{ name, params: params as object | undefined }] }));
    /** Leaves the application for another screen of the card. */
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
