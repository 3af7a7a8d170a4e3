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
 * What must be reachable whatever the user is doing, a line for each. All of it stays mounted: only resets lead from
 * onboarding, login and lock into the wallet. The first line is what stands there until the start knows who is there.
 */
export const RootNavigator = createStack({
  [RouteNames.LOCK_SCREEN]: { getComponent: () => LockScreen, options: { gestureEnabled: false, animation: 'fade' } },
  [RouteNames.ONBOARDING.ROOT_NAV]: { getComponent: () => OnboardingRootNav },
  [RouteNames.ONBOARDING.SUCCESS_FLOW]: { getComponent: () => OnboardingSuccessStack },
  ...LOGIN_SCREENS,
  [RouteNames.ONBOARDING.HOME_NAV]: { getComponent: () => MainFlow },
  // Opened from further down, it would close the sheets that lie up here.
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
