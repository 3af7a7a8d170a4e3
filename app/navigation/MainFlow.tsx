import { Main, ReviewModal } from '~/screens/Main';
import { createStack } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions } from '~/util/navigation/nativeStackOptions';
import { MainNavigator } from './MainNavigator';
import { RouteNames } from './routes';

function MainScreen() {
  return (
    <Main>
      <MainNavigator />
    </Main>
  );
}

const MainStack = Object.assign(MainScreen, { screens: MainNavigator.screens });

/** The signed-in part of the app. */
export const MainFlow = createStack({
  [RouteNames.MAIN_FLOW]: { getComponent: () => MainStack },
  ReviewModal: { getComponent: () => ReviewModal, options: addDeviceVerificationCodeScreenOptions },
});
