import { reactQueryService } from '~/core/ReactQueryService';
import { appState } from '~/platform/app-state';
import { AppStateWebSocketManager } from '../AppStateWebSocketManager';
import type { Engine } from '../Engine';

/** The gateway's line is open only while the app is in front, and what it tells of refreshes the list of payments. */
export function followGateway(engine: Engine): void {
  const manager = new AppStateWebSocketManager(engine.context.BackendWebSocketService);
  engine.onDestroy(() => manager.cleanup());
  void manager.handleAppStateChange(appState.current());

  engine.controllerMessenger.subscribe('AccountActivityService:transactionUpdated', () => {
    void reactQueryService.queryClient.invalidateQueries({ queryKey: ['activity'] });
  });
}
