import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { AppProviders } from '~/AppProviders';
import { UIMessengerProvider } from '~/contexts/messengers';
import { AppLockManager } from '~/core/AppLockManager';
import { AppStateEventProcessor } from '~/core/AppStateEventProcessor';
import { uiMessenger } from '~/core/Engine';
import { NavigationRoot } from '~/navigation/NavigationRoot';
import { RootNavigator } from '~/navigation/RootNavigator';
import { ConfirmRoot } from '~/screens/Confirmations';
import { GlobalAlert } from '~/screens/Dialogs';
import { LostVaultScreen, StartupFailedScreen } from '~/screens/Startup';
import { selectAlert } from '~/selectors/alert';
import { selectHasPendingApproval } from '~/selectors/approvalController';
import { selectStartupFailure } from '~/selectors/user';
import type { AppStore } from '~/store/types';
import { AppErrorBoundary } from '~/util/errorBoundary';

/**
 * Detects every use without handling it, to measure the idle time. A screen reader clicks without a touch. The key and
 * wheel events exist only in the browser.
 */
const SIGNS_OF_USE = {
  onStartShouldSetResponderCapture: noteUse,
  onClickCapture: noteUse,
  onKeyDownCapture: noteUse,
  onWheel: noteUse,
};

/** The root component. The store must already be started. */
export function App({ store }: { store: AppStore }) {
  // Run this before the children mount.
  useState(() => AppStateEventProcessor.noteNewWindow());
  return (
    <AppErrorBoundary>
      <AppProviders store={store}>
        <View style={{ flex: 1 }} {...SIGNS_OF_USE}>
          <NavigationRoot>
            <UIMessengerProvider value={uiMessenger}>
              <RootNavigator />
              <Requests />
            </UIMessengerProvider>
          </NavigationRoot>
        </View>
        <Alert />
        <StartupFailure />
      </AppProviders>
    </AppErrorBoundary>
  );
}

function noteUse(): false {
  AppLockManager.noteUse();
  return false;
}

// The following three components load their features only when there is something to show.
function Requests() {
  return useSelector(selectHasPendingApproval) ? <ConfirmRoot /> : null;
}

function Alert() {
  return useSelector(selectAlert).isVisible ? <GlobalAlert /> : null;
}

function StartupFailure() {
  const failure = useSelector(selectStartupFailure);
  if (!failure) return null;
  return (
    <View style={StyleSheet.absoluteFill}>
      {failure === 'vault-lost' || failure === 'social-vault-lost' ? <LostVaultScreen /> : <StartupFailedScreen />}
    </View>
  );
}
