import { Engine as EngineInstance } from './Engine';
import { EngineHolder } from './holder';
import type { EngineContext, EngineMessenger, EngineState, PersistedState } from './types';

export type { Engine as EngineInstance } from './Engine';

let running: EngineInstance | undefined;

/** The one running wallet. Reading it fails with "Engine does not exist" while there is none. */
const Engine = {
  get context(): EngineContext {
    return EngineHolder.context;
  },

  get controllerMessenger(): EngineMessenger {
    return EngineHolder.controllerMessenger;
  },

  get state(): EngineState {
    return EngineHolder.state;
  },

  /** Builds the Engine from what was persisted. While one runs, it gives that one. */
  init(
    analyticsId: string,
    persistedState: PersistedState = {},
    keyringState?: PersistedState['KeyringController'],
  ): EngineInstance {
    if (!running) {
      running = new EngineInstance({ analyticsId, persistedState, keyringState });
      EngineHolder.hold(running);
    }
    return running;
  },

  /** Ends the running Engine, so that `init` builds a new one. */
  async destroyEngine(): Promise<void> {
    const engine = running;
    running = undefined;
    EngineHolder.hold(undefined);
    await engine?.destroy();
  },
};

export default Engine;
