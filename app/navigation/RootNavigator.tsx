import { createStackNavigator } from '@react-navigation/stack';
import type { ComponentType } from 'react';
import { FirstScreen } from '~/screens/Startup';
import { RouteNames } from './routes';

const Stack = createStackNavigator();

/** One line for each route at the root, the first one shown first. Start and lock lead to these. */
const ROOT_SCREENS: Record<string, ComponentType> = {
  [RouteNames.ONBOARDING.ROOT_NAV]: FirstScreen,
  [RouteNames.ONBOARDING.LOGIN]: FirstScreen,
  [RouteNames.ONBOARDING.REHYDRATE]: FirstScreen,
  [RouteNames.ONBOARDING.HOME_NAV]: FirstScreen,
  [RouteNames.LOCK_SCREEN]: FirstScreen,
};

export function RootNavigator() {
  return (
    <Stack.Navigator screenOptions={{ headerShown: false, cardStyle: { flex: 1 } }}>
      {Object.entries(ROOT_SCREENS).map(([name, component]) => (
        <Stack.Screen key={name} name={name} component={component} />
      ))}
    </Stack.Navigator>
  );
}
