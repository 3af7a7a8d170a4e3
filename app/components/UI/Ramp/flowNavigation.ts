import { CommonActions, type NavigationProp, StackActions, useNavigation } from '@react-navigation/native';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { type RouteName, RouteNames, type RouteParams } from '~/navigation/routes';
import { dismissHeadlessFlow, type FlowNavigation } from './headless/navigation';

const { RAMP } = RouteNames;

/** Once one of them leads on, nobody shall come back to it. */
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

/** What a screen of the purchase does with its stack. */
export type RampNavigation = {
  navigate: NavigationReference['navigate'];
  goBack(): void;
  /** The new screen takes the place of this one. */
  replace<Name extends RouteName>(name: Name, params?: RouteParams[Name]): void;
  /** The new screen takes the place of all steps with the native provider: back leads to the amount. */
  advance<Name extends RouteName>(name: Name, params?: RouteParams[Name]): void;
  /** The order takes the place of the whole purchase: back leads to where it began. */
  showOrder(params: RouteParams[typeof RAMP.RAMPS_ORDER_DETAILS]): void;
  /** Leaves all screens of the purchase. */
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
    showOrder: (params) =>
      // The stack of the purchase, as a screen of the main navigator.
      navigation.getParent()?.getParent()?.dispatch(StackActions.replace(RAMP.RAMPS_ORDER_DETAILS, params)),
    dismissFlow: () => void dismissHeadlessFlow(navigation as unknown as FlowNavigation),
  };
}
