import { NavigationRouteContext } from '@react-navigation/native';
import { createNativeStackNavigator, type NativeStackNavigationOptions } from '@react-navigation/native-stack';
import { type ComponentType, useContext } from 'react';
import type { RouteName } from '~/navigation/routes';
import { screenLayout } from '~/util/errorBoundary';

export type ScreenEntry = {
  /**
   * The screen's code runs when it is first shown, not when its stack is made. Asked at every drawing, so it must answer
   * with the same component each time.
   */
  getComponent: () => ComponentType;
  options?: NativeStackNavigationOptions;
  /** A record, or what to make of the parameters of the route that holds the whole stack. */
  initialParams?: object | ((stackParams: object) => object);
};

/** A line for each screen. The first one opens the stack. */
export type ScreenTable = { [Name in RouteName]?: ScreenEntry };

/** A component that can be a screen of another stack, and tells what is inside. */
export type Stack = ComponentType & { screens: ScreenTable };

/**
 * Makes a stack of screens that draw their own headers, each in an error boundary:
 *
 *     export const AddNetworkFlow = createStack({
 *       AddNetwork: { getComponent: () => AddNetworkView, initialParams: passParams },
 *     });
 */
export function createStack(screens: ScreenTable, screenOptions?: NativeStackNavigationOptions): Stack {
  const navigator = createNativeStackNavigator();
  const options: NativeStackNavigationOptions = { headerShown: false, ...screenOptions };
  return Object.assign(() => <StackOfScreens {...navigator} screens={screens} screenOptions={options} />, { screens });
}

type StackOfScreensProps = Pick<ReturnType<typeof createNativeStackNavigator>, 'Navigator' | 'Screen'> & {
  screens: ScreenTable;
  screenOptions: NativeStackNavigationOptions;
};

function StackOfScreens({ Navigator, Screen, screens, screenOptions }: StackOfScreensProps) {
  const stackParams = useOwnParams();
  return (
    <Navigator screenOptions={screenOptions} screenLayout={screenLayout}>
      {Object.entries(screens).map(([name, { getComponent, options, initialParams }]) => {
        const params = typeof initialParams === 'function' ? initialParams(stackParams) : initialParams;
        return <Screen key={name} name={name} getComponent={getComponent} options={options} initialParams={params} />;
      })}
    </Navigator>
  );
}

/** Hands a stack's own parameters to one of its screens. */
export const passParams = (stackParams: object) => stackParams;

const NONE = {};

// A target inside the stack is for its navigator alone.
function useOwnParams(): object {
  const params = useContext(NavigationRouteContext)?.params ?? NONE;
  return 'screen' in params || 'state' in params ? NONE : params;
}
