import { useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { type ReactNode, useEffect } from 'react';
import { View } from 'react-native';
import { useCheckMultiRpcModal } from '~/components/UI/Networks';
import { Notification } from '~/components/UI/Notification';
import { VornWalletRegistrationProvider } from '~/components/UI/VornRegistration';
import { EngineHolder } from '~/core/Engine/holder';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { reachability } from '~/platform/reachability';
import { ProtectWalletModal } from '~/screens/Onboarding';
import { DeprecatedNetworkAlert } from './DeprecatedNetworkAlert';
import { useConnectionHandler } from './useConnectionHandler';
import { useNetworkListToast } from './useNetworkListToast';
import { useNodeAvailabilityCheck } from './useNodeAvailabilityCheck';
import { useTokenNetworkFilterFollowUp } from './useTokenNetworkFilterFollowUp';

/** The first picture of the wallet goes before all that can wait. */
const START_UP_DELAY_MS = 1000;

/** Holds the signed-in app, and does what is its duty whichever screen is open. */
export function Main({ children }: { children: ReactNode }) {
  const tw = useTailwind();
  const navigation = useNavigation<NavigationReference>();
  const { connectionChangeHandler } = useConnectionHandler(navigation);
  useNodeAvailabilityCheck();
  useTokenNetworkFilterFollowUp();
  useNetworkListToast();
  useCheckMultiRpcModal();

  useEffect(() => {
    // The selected network's status is unknown until somebody asks, and the home would call that a bad connection.
    void EngineHolder.context.NetworkController.lookupNetwork();
  }, []);

  useEffect(() => {
    let stopWatching: (() => void) | undefined;
    const timer = setTimeout(() => {
      stopWatching = reachability.subscribe((isConnected) => connectionChangeHandler({ isConnected }));
    }, START_UP_DELAY_MS);
    return () => {
      clearTimeout(timer);
      stopWatching?.();
    };
  }, [connectionChangeHandler]);

  return (
    <View style={tw('flex-1')}>
      <VornWalletRegistrationProvider>{children}</VornWalletRegistrationProvider>
      <ProtectWalletModal />
      <DeprecatedNetworkAlert />
      <Notification />
    </View>
  );
}
