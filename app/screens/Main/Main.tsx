import { useTailwind } from '@nembra/design-system';
import { type ReactNode, useEffect } from 'react';
import { View } from 'react-native';
import { ComponentErrorBoundary } from '~/components/UI/ComponentErrorBoundary';
import { EngineHolder } from '~/core/Engine/holder';
import { openTable } from '~/util/tables';
import { Providers } from '~/util/tables/Providers';
import { DeprecatedNetworkAlert } from './DeprecatedNetworkAlert';
import { HomeSheets } from './HomeSheets';
import { useConnectionWatch } from './useConnectionWatch';
import { useNetworkListToast } from './useNetworkListToast';
import { useNodeAvailabilityCheck } from './useNodeAvailabilityCheck';
import { useTokenNetworkFilterFollowUp } from './useTokenNetworkFilterFollowUp';

const providers = openTable('main', 'providers');
const watchers = openTable('main', 'watchers', {
  connection: () => useConnectionWatch,
  nodeAvailability: () => useNodeAvailabilityCheck,
  tokenNetworkFilter: () => useTokenNetworkFilterFollowUp,
  networkList: () => useNetworkListToast,
});
const overlays = openTable('main', 'overlays', { deprecatedNetwork: () => DeprecatedNetworkAlert });

/** Contains the signed-in app, and runs the tasks that are needed on every screen. */
export function Main({ children }: { children: ReactNode }) {
  const tw = useTailwind();

  useEffect(() => {
    // The selected network's status is unknown until it is requested, and the home screen would show that as a bad
    // connection.
    void EngineHolder.context.NetworkController.lookupNetwork();
  }, []);

  return (
    <View style={tw('flex-1')}>
      <Providers table={providers}>
        {children}
        {watchers.lines().map(([name, useWatcher]) => (
          <ComponentErrorBoundary key={name} componentLabel={`Watcher ${name}`}>
            <Watcher useWatcher={useWatcher} />
          </ComponentErrorBoundary>
        ))}
        <HomeSheets />
        {overlays.lines().map(([name, Overlay]) => (
          <ComponentErrorBoundary key={name} componentLabel={`Overlay ${name}`}>
            <Overlay />
          </ComponentErrorBoundary>
        ))}
      </Providers>
    </View>
  );
}

/** One component for each watcher, so that its state changes re-render nothing else. */
function Watcher({ useWatcher }: { useWatcher(): void }) {
  useWatcher();
  return null;
}
