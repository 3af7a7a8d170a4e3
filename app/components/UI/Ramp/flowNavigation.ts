import { CommonActions, type NavigationProp, StackActions, useNavigation } from '@react-navigation/native';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { type RouteName, RouteNames, type RouteParams } from '~/navigation/routes';
import { dismissHeadlessFlow, type FlowNavigation } from './headless/navigation';

const { RAMP } = RouteNames;

/** The steps with the native provider. They are removed as soon as one of them continues, so that Back skips them. */
const STEPS: ReadonlySet<string> = new Set([
  RAMP.VERIFY_IDENTITY,
  RAMP.ENTER_EMAIL,
  RAMP.OTP_CODE,
  RAMP.BASIC_INFO,
  RAMP.ENTER_ADDRESS,
  RAMP.ADDITIONAL_VERIFICATION,
  RAMP.KYC_WEB_VIEW,
  RAMP.KYC_PROCESSING,
  RAMP.BANK_DETAILS,
]);

export type RampNavigation = {
  navigate: NavigationReference['navigate'];
  goBack(): void;
  /** Replaces the present screen. */
  replace<Name extends RouteName>(name: Name, params?: RouteParams[Name]): void;
  /** Replaces all steps with the native provider, so that Back returns to the amount. */
  advance<Name extends RouteName>(name: Name, params?: RouteParams[Name]): void;
  /** Replaces the whole purchase with the order, so that Back returns to where it began. */
  showOrder(params: RouteParams[typeof RAMP.RAMPS_ORDER_DETAILS]): void;
  /** Closes all screens of the purchase. */
  dismissFlow(): void;
};

export function useRampNavigation(): RampNavigation {
  const navigation = useNavigation<NavigationProp<Record<string, object | undefined>>>();
  return {
    navigate: navigation.navigate as RampNavigation['navigate'],
    goBack: navigation.goBack,
    replace: (name, params) => navigation.dispatch(StackActions.replace(name, params)),
    advance: (name, params) =>
      navigation.dispatch((state) => {
        const routes = [...state.routes.filter((route) => !STEPS.has(route.name)), { name, params }];
        return CommonActions.reset({ ...state, routes, index: routes.length - 1 } as never);
      }),
    showOrder: (params) => {
      // The purchase's own stack is a screen of the main navigator. Without the target, the screen on top would be
      // replaced, and the user may have left the purchase meanwhile.
      const flow = navigation.getParent()?.getParent();
      flow?.dispatch({ ...StackActions.replace(RAMP.RAMPS_ORDER_DETAILS, params), target: flow.getState().key });
    },
    dismissFlow: () => void dismissHeadlessFlow(navigation as unknown as FlowNavigation),
  };
}
