import { createStack } from '~/util/navigation/createStack';
import { MainNavigator } from './MainNavigator';
import { RouteNames } from './routes';

/** The signed-in part of the app. */
export const MainFlow = createStack({
  [RouteNames.MAIN_FLOW]: MainNavigator,
});
