import type { EngineContext, EngineMessenger, EngineState, RunningEngine } from './types';

let runningEngine: RunningEngine | undefined;

function getRunningEngine(): RunningEngine {
  if (!runningEngine) throw new Error('Engine does not exist');
  return runningEngine;
}

/**
 * Gives access to the running Engine from anywhere. Reading it throws "Engine does not exist" until the Engine has
 * started. Only the Engine itself calls `hold`.
 */
export const EngineHolder = {
  get isRunning(): boolean {
    return runningEngine !== undefined;
  },

  /** Whether the keyring is unlocked. False while no Engine runs. */
  get isUnlocked(): boolean {
    return runningEngine?.context.KeyringController.isUnlocked() ?? false;
  },

  get context(): EngineContext {
    return getRunningEngine().context;
  },

  get controllerMessenger(): EngineMessenger {
    return getRunningEngine().controllerMessenger;
  },

  get state(): EngineState {
    return getRunningEngine().state;
  },

  hold(engine: RunningEngine | undefined): void {
    runningEngine = engine;
  },
};
