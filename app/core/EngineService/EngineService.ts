import type { BaseController } from '@nembra/controller-host';
import Engine, { type EngineInstance } from '~/core/Engine';
import type { EngineState, PersistedState } from '~/core/Engine/types';
import { ReduxService } from '~/core/redux/ReduxService';
import { INIT_BG_STATE_KEY, initBgState, updateBgState } from '~/reducers/engine';
import { type AllPersistedState, ControllerStorage, startPersistence } from '~/store/persistence';
import { getAnalyticsId } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { logStartupFailureToNative } from './logStartupFailureToNative';
import { UpdateBatcher } from './UpdateBatcher';

type UpdateKey = keyof EngineState | typeof INIT_BG_STATE_KEY;

/** Starts the Engine from what is on disk, and keeps the store and the disk in step with it. */
class EngineServiceClass {
  /** The mirror has been filled for the running Engine. */
  engineInitialized = false;
  readonly updateBatcher = new UpdateBatcher<UpdateKey>((key) => {
    ReduxService.store.dispatch(key === INIT_BG_STATE_KEY ? initBgState() : updateBgState({ key }));
  });
  #starting: Promise<boolean> | undefined;

  /** Tells whether the Engine is up. After a failure it may be called again. */
  start(): Promise<boolean> {
    this.#starting ??= this.#start().finally(() => {
      this.#starting = undefined;
    });
    return this.#starting;
  }

  /** Copies every change that the mirror has not seen yet. */
  flushState(): void {
    this.updateBatcher.flush();
  }

  /** Connects a newly built Engine to the store and to the disk. */
  initializeControllers(
    engine: EngineInstance,
    backgroundState: AllPersistedState['backgroundState'],
    unresolvedControllerNames: ReadonlySet<string> = new Set(),
  ): void {
    if (!this.engineInitialized) {
      this.updateBatcher.add(INIT_BG_STATE_KEY);
      this.updateBatcher.flush();
      this.engineInitialized = true;
    }
    for (const name of engine.followedNames) {
      engine.controllerMessenger.subscribe(`${name}:stateChange`, () => {
        this.updateBatcher.add(name);
        // A new request must be on the screen at once.
        if (name === 'ApprovalController') this.updateBatcher.flush();
      });
    }
    engine.onDestroy(() => {
      this.updateBatcher.clear();
      this.engineInitialized = false;
    });
    this.setupEnginePersistence(engine, backgroundState, unresolvedControllerNames);
  }

  setupEnginePersistence(
    engine: EngineInstance,
    backgroundState: AllPersistedState['backgroundState'],
    unresolvedControllerNames: ReadonlySet<string>,
  ): void {
    const controllers = engine.followedNames.map((name) => [name, engine.context[name]]);
    const stop = startPersistence({
      messenger: engine.controllerMessenger,
      controllers: Object.fromEntries(controllers) as Record<string, BaseController<string, object>>,
      backgroundState,
      unresolvedControllerNames,
    });
    engine.onDestroy(stop);
  }

  async #start(): Promise<boolean> {
    if (this.engineInitialized) return true;
    let stage = 'getAllPersistedState';
    try {
      const { backgroundState, unresolvedControllerNames } = await ControllerStorage.getAllPersistedState();
      // An Engine without the vault that lies on the disk would look like a new install.
      if (unresolvedControllerNames.has('KeyringController')) throw new Error('The vault could not be read');
      stage = 'getAnalyticsId';
      const analyticsId = await getAnalyticsId(backgroundState.AnalyticsController?.analyticsId);
      stage = 'Engine.init';
      const engine = Engine.init(analyticsId, backgroundState as PersistedState);
      stage = 'initializeControllers';
      this.initializeControllers(engine, backgroundState, unresolvedControllerNames);
      return true;
    } catch (error) {
      AppLogger.error(error, `The Engine did not start: ${stage}`);
      logStartupFailureToNative(error, stage);
      await Engine.destroyEngine();
      return false;
    }
  }
}

export const EngineService = new EngineServiceClass();
