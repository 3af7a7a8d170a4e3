/*
 * Starts a small app with a single screen that counts presses. A press dispatches an action, the
 * store adds one, and the selector renders the new number. The providers enclose the navigator
 * because its screen reads the store.
 */
import geistRegular from '@expo-google-fonts/geist/400Regular/Geist_400Regular.ttf';
import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { configureStore } from '@reduxjs/toolkit';
import { registerRootComponent } from 'expo';
import { type FontSource, useFonts } from 'expo-font';
import { Pressable, Text } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { Provider, useDispatch, useSelector } from 'react-redux';

const { Navigator, Screen } = createNativeStackNavigator();
/**
 * The state is the number itself. A 'pressed' action adds Number(true), which is 1, and any other
 * action adds 0, including the one with which Redux initialises the store.
 */
const store = configureStore({ reducer: (presses: number = 0, { type }) => presses + Number(type === 'pressed') });

/** The bare app with what every app of this kind needs: navigation, the safe area, a font and a store. */
function Baseline() {
  // The navigator, and with it the counter, is mounted only once the font has loaded.
  const [hasFont] = useFonts({ Geist: geistRegular as FontSource });
  return (
    <Provider store={store}>
      <SafeAreaProvider>
        {hasFont ? (
          <NavigationContainer>
            <Navigator screenOptions={{ headerShown: false }}>
              <Screen name="Counter" component={Counter} />
            </Navigator>
          </NavigationContainer>
        ) : null}
      </SafeAreaProvider>
    </Provider>
  );
}

function Counter() {
  const dispatch = useDispatch();
  const presses = useSelector((state: number) => state);
  return (
    <Pressable testID="press" onPress={() => dispatch({ type: 'pressed' })}>
      <Text style={{ fontFamily: 'Geist' }}>{presses}</Text>
    </Pressable>
  );
}

registerRootComponent(Baseline);
