import { reactQueryService } from '~/core/ReactQueryService';
import { appState } from '~/platform/app-state';
import { AppStateWebSocketManager } from '../AppStateWebSocketManager';
import type { Engine } from '../Engine';

/**
 * Keeps the gateway's connection open only while the app is in the foreground, and refreshes the list of payments when
 * it sends news.
 */
export function followGateway(engine: Engine): void {
  const manager = new AppStateWebSocketManager(engine.context.BackendWebSocketService);
  engine.onDestroy(() => manager.cleanup());
  void manager.handleAppStateChange(appState.current());

  engine.controllerMessenger.subscribe('AccountActivityService:transactionUpdated', () => {
    void reactQueryService.queryClient.invalidateQueries({ queryKey: ['activity'] });
  });
}
