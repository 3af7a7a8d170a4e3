import { ADD_DEVICE_ROOT_SCREENS } from '~/components/UI/AddDevice/routes';
import { RAMP_ROOT_SCREENS } from '~/components/UI/Ramp/routes';
import { PAY_SCREENS } from '~/components/UI/TransactionPay/routes';
import { CONFIRMATION_SCREENS } from '~/screens/Confirmations/routes';
import { LockScreen } from '~/screens/LockScreen';
import { LOGIN_SCREENS } from '~/screens/Login/routes';
import { OfflineModeView } from '~/screens/Main/routes';
import { OnboardingSuccessStack } from '~/screens/Onboarding/routes';
import { SCANNER_SCREENS } from '~/screens/ScanOrReceive/routes';
import { UPDATE_SCREENS } from '~/screens/UpdateNeeded/routes';
import { WEB_PAGE_SCREENS } from '~/screens/WebPage/routes';
import { createStack } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions } from '~/util/navigation/nativeStackOptions';
import { MainFlow } from './MainFlow';
import { OnboardingRootNav } from './OnboardingRootNav';
import { RootModalFlow } from './RootModalFlow';
import { RouteNames } from './routes';

/**
 * The screens that must be reachable from everywhere. They stay mounted, so onboarding, login and lock are left only by
 * a reset. The first entry is shown until the start has decided where to go.
 */
export const RootNavigator = createStack({
  [RouteNames.LOCK_SCREEN]: { getComponent: () => LockScreen, options: { gestureEnabled: false, animation: 'fade' } },
  [RouteNames.ONBOARDING.ROOT_NAV]: { getComponent: () => OnboardingRootNav },
  [RouteNames.ONBOARDING.SUCCESS_FLOW]: { getComponent: () => OnboardingSuccessStack },
  ...LOGIN_SCREENS,
  [RouteNames.ONBOARDING.HOME_NAV]: { getComponent: () => MainFlow },
  // These screens must be at this level: opened from a nested stack, they would close the sheets here.
  OfflineModeView: { getComponent: () => OfflineModeView },
  ...UPDATE_SCREENS,
  ...SCANNER_SCREENS,
  ...ADD_DEVICE_ROOT_SCREENS,
  ...WEB_PAGE_SCREENS,
  ...CONFIRMATION_SCREENS,
  ...PAY_SCREENS,
  ...RAMP_ROOT_SCREENS,
  [RouteNames.MODAL.ROOT_MODAL_FLOW]: {
    getComponent: () => RootModalFlow,
    options: addDeviceVerificationCodeScreenOptions,
  },
});
