import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { AppProviders } from '~/AppProviders';
import { UIMessengerProvider } from '~/contexts/messengers';
import { uiMessenger } from '~/core/Engine';
import { NavigationRoot } from '~/navigation/NavigationRoot';
import { RootNavigator } from '~/navigation/RootNavigator';
import { GlobalAlert } from '~/screens/Dialogs';
import { StartupFailedScreen } from '~/screens/Startup';
import { selectStartupFailed } from '~/selectors/user';
import { startStore } from '~/store/startStore';

export function App() {
  const [{ store }] = useState(() => startStore());
  return (
    <AppProviders store={store}>
      <NavigationRoot>
        <UIMessengerProvider value={uiMessenger}>
          <RootNavigator />
        </UIMessengerProvider>
      </NavigationRoot>
      <GlobalAlert />
      <StartupFailure />
    </AppProviders>
  );
}

function StartupFailure() {
  if (!useSelector(selectStartupFailed)) return null;
  return (
    <View style={StyleSheet.absoluteFill}>
      <StartupFailedScreen />
    </View>
  );
}
