import { type AppPhase, appState } from '~/platform/app-state';
import { AppLogger } from '~/util/logger';

export type ConnectableService = {
  connect(): Promise<void>;
  disconnect(): Promise<void>;
  destroy(): unknown;
};

/** Keeps the back-end WebSocket open only while the app is in the foreground. */
export class AppStateWebSocketManager {
  #service: ConnectableService | undefined;
  #wanted: AppPhase | undefined;
  #changing: Promise<void> | undefined;
  readonly #stopListening: () => void;

  constructor(service: ConnectableService) {
    this.#service = service;
    this.#stopListening = appState.subscribe((phase) => this.handleAppStateChange(phase));
  }

  getWebSocketService(): ConnectableService | undefined {
    return this.#service;
  }

  async handleAppStateChange(phase: AppPhase): Promise<void> {
    if (phase === 'inactive') return;
    this.#wanted = phase;
    // Changes run one after the other: overlapping ones could end in the wrong state.
    this.#changing ??= this.#change().finally(() => {
      this.#changing = undefined;
    });
    await this.#changing;
  }

  cleanup(): void {
    this.#stopListening();
    this.#service?.destroy();
    this.#service = undefined;
  }

  async #change(): Promise<void> {
    let reached: AppPhase | undefined;
    while (this.#service && this.#wanted !== reached) {
      reached = this.#wanted;
      try {
        if (reached === 'background') {
          await this.#service.disconnect();
          AppLogger.log('WebSocket disconnected due to app entering background');
        } else {
          await this.#service.connect();
          AppLogger.log('WebSocket reconnection attempt completed (service handles feature flag check)');
        }
      } catch (error) {
        AppLogger.error(error, 'Error handling WebSocket lifecycle on app state change');
      }
    }
  }
}
