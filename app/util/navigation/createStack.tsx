import { NavigationRouteContext } from '@react-navigation/native';
import { createNativeStackNavigator, type NativeStackNavigationOptions } from '@react-navigation/native-stack';
import { type ComponentType, useContext } from 'react';
import type { RouteName } from '~/navigation/routes';
import { screenLayout } from '~/util/errorBoundary';

export type ScreenEntry = {
  /**
   * Loads the screen's code when it is first shown. It is called at every render, so it must always return the same
   * component.
   */
  getComponent: () => ComponentType;
  options?: NativeStackNavigationOptions;
  /** The screen's initial parameters, or a function that derives them from the parameters of the stack's own route. */
  initialParams?: object | ((stackParams: object) => object);
};

/** The screens of a stack. The first one is its initial screen. */
export type ScreenTable = { [Name in RouteName]?: ScreenEntry };

/** A navigator component, which can be a screen of another stack. `screens` lists its own screens. */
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

/** Use as `initialParams` to pass the stack's own parameters to a screen. */
export const passParams = (stackParams: object) => stackParams;

const NONE = {};

// Parameters that name a target inside the stack are for its navigator only.
function useOwnParams(): object {
  const params = useContext(NavigationRouteContext)?.params ?? NONE;
  return 'screen' in params || 'state' in params ? NONE : params;
}
