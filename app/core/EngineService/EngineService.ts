import { type BaseController, wait } from '@nembra/controller-host';
import { isWholeVault } from '@nembra/vault-encryptor';
import { SHOULD_AUTOBATCH } from '@reduxjs/toolkit';
import { setExistingUser } from '~/actions/user';
import { NO_VAULT_IN_BACKUP_ERROR, VAULT_CREATION_ERROR } from '~/constants/error';
import { getVaultFromBackup, lacksVaultBackup } from '~/core/BackupVault';
import { Engine, type EngineInstance } from '~/core/Engine';
import { EngineHolder } from '~/core/Engine/holder';
import type { EngineState, PersistedState } from '~/core/Engine/types';
import { ReduxService } from '~/core/redux/ReduxService';
import { fileStorage } from '~/platform/file-storage';
import { INIT_BG_STATE_KEY, initBgState, updateBgState } from '~/reducers/engine';
import {
  type AllPersistedState,
  ControllerStorage,
  flushPersistence,
  inTime,
  persistKeyOf,
  setAside,
  startPersistence,
  toStorageFileName,
} from '~/store/persistence';
import { getAnalyticsId } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { findUnusableStates } from './findUnusableStates';
import { logStartupFailureToNative } from './logStartupFailureToNative';
import { UpdateBatcher } from './UpdateBatcher';

const LOG_TAG = 'EngineService';
const SETTLING_TIME_MS = 2000;

export type RestoreResult =
  { success: true } | { success: false; error: typeof NO_VAULT_IN_BACKUP_ERROR | typeof VAULT_CREATION_ERROR };

export type StartOptions = {
  /** Starts without keys if, and only if, the vault is lost. Its file is removed. */
  givesUpLostVault?: boolean;
};

class LostVaultError extends Error {
  override readonly name = 'LostVaultError';
}

type UpdateKey = keyof EngineState | typeof INIT_BG_STATE_KEY;

/** Starts the Engine from what is on disk, and keeps the store and the disk in step with it. */
class EngineServiceClass {
  /** The mirror has been filled for the running Engine. */
  engineInitialized = false;
  /** The last start failed because the vault's file is damaged and has no backup: another attempt will not help. */
  isVaultLost = false;
  readonly updateBatcher = new UpdateBatcher<UpdateKey>((key, isLast) => {
    const action = key === INIT_BG_STATE_KEY ? initBgState() : updateBgState({ key });
    // Every selector on the screen runs each time the store tells of a change, so that it tells once of all that changed.
    ReduxService.store.dispatch(isLast ? action : { ...action, meta: { [SHOULD_AUTOBATCH]: true } });
  });
  #starting: Promise<boolean> | undefined;
  /** The step of the start that is under way. */
  #stage = '';

  /** Tells whether the Engine is up. After a failure it may be called again. */
  start(options: StartOptions = {}): Promise<boolean> {
    this.#starting ??= this.#start(options).finally(() => {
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
        // A client may still change its state while it is being ended.
        if (!this.engineInitialized) return;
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

  /**
   * Builds the Engine anew around the last backup of the vault; all else comes from the disk. Without a usable backup the
   * running Engine is left alone.
   */
  async initializeVaultFromBackup(): Promise<RestoreResult> {
    const vault = await readVaultFromBackup();
    if (!vault) return { success: false, error: NO_VAULT_IN_BACKUP_ERROR };
    try {
      await Engine.destroyEngine();
      await this.#build({ givenVault: vault });
    } catch (error) {
      AppLogger.error(error, VAULT_CREATION_ERROR);
      await Engine.destroyEngine();
      // The screens that follow need an Engine, if only to reset the wallet.
      await this.start();
      return { success: false, error: VAULT_CREATION_ERROR };
    }
    ReduxService.store.dispatch(setExistingUser(true));
    await wait(SETTLING_TIME_MS);
    return { success: true };
  }

  async #start(options: StartOptions): Promise<boolean> {
    if (this.engineInitialized && EngineHolder.isRunning) return true;
    this.isVaultLost = false;
    try {
      // An Engine that is still ending has yet to write its last changes.
      await Engine.destroyEngine();
      await this.#build(options);
      fileStorage.removeLeftovers().catch((error) => AppLogger.error(error, 'Unfinished files could not be removed'));
      return true;
    } catch (error) {
      AppLogger.error(error, `The Engine did not start: ${this.#stage}`);
      logStartupFailureToNative(error, this.#stage);
      this.isVaultLost = error instanceof LostVaultError;
      await Engine.destroyEngine();
      return false;
    }
  }

  /** Builds the Engine from what is on disk, with the given vault in place of the one there. */
  async #build({ givenVault, givesUpLostVault }: StartOptions & { givenVault?: string }): Promise<void> {
    this.#stage = 'getAllPersistedState';
    const { backgroundState, unresolvedControllerNames, isVaultDamaged } =
      await ControllerStorage.getAllPersistedState();
    const vault = givenVault ?? (isVaultDamaged ? await readVaultFromBackup() : undefined);
    if (vault) {
      unresolvedControllerNames.delete('KeyringController');
      const hasState = Object.keys(backgroundState).length > 0;
      AppLogger.log(`${LOG_TAG}: Initializing Engine from backup:`, { hasState });
    } else if (isVaultDamaged && (await inTime(lacksVaultBackup(), 'lacksVaultBackup()'))) {
      if (!givesUpLostVault) throw new LostVaultError('The vault is damaged and has no backup');
      // An Engine without keys has nothing to write, and the next start would meet the same file.
      await fileStorage.remove(toStorageFileName(persistKeyOf('KeyringController')));
      unresolvedControllerNames.delete('KeyringController');
    }
    // An Engine without the vault that lies on the disk would look like a new install.
    if (unresolvedControllerNames.has('KeyringController')) throw new Error('The vault could not be read');

    this.#stage = 'getAnalyticsId';
    const analyticsId = await getAnalyticsId(backgroundState.AnalyticsController?.analyticsId);
    this.#stage = 'Engine.init';
    const keyringState = vault ? { keyrings: [], vault, isUnlocked: false } : undefined;
    const engine = await initEngine(analyticsId, backgroundState, unresolvedControllerNames, keyringState);
    this.#stage = 'initializeControllers';
    this.initializeControllers(engine, backgroundState, unresolvedControllerNames);
    // Should this fail, the backup still has it.
    if (vault) await flushPersistence('KeyringController').catch(() => undefined);
  }
}

export const EngineService = new EngineServiceClass();

/** Without a word of its owner, nothing takes the place of these. */
const KEY_HOLDERS = ['KeyringController', 'SeedlessOnboardingController'];

/** Builds the Engine, if need be without the states from which it cannot be built. Those are kept, and their owner is told. */
async function initEngine(
  analyticsId: string,
  backgroundState: AllPersistedState['backgroundState'],
  unresolvedControllerNames: Set<string>,
  keyringState?: PersistedState['KeyringController'],
): Promise<EngineInstance> {
  try {
    return Engine.init(analyticsId, backgroundState as PersistedState, keyringState);
  } catch (failure) {
    const names = Object.keys(backgroundState).filter((name) => !KEY_HOLDERS.includes(name));
    const unusable = findUnusableStates(names, (some) => {
      const kept = [...KEY_HOLDERS, ...some].map((name) => [name, backgroundState[name]]);
      const persistedState = Object.fromEntries(kept) as PersistedState;
      return Engine.canBuild({ analyticsId, persistedState, keyringState });
    });
    if (unusable.length === 0) throw failure;
    AppLogger.error(failure, `The Engine cannot be built from the state of ${unusable.join(', ')}`);
    for (const name of unusable) {
      // One that cannot be kept apart, as on a full disk, stays where it is.
      await setAside(name, JSON.stringify(backgroundState[name])).catch(() => unresolvedControllerNames.add(name));
      delete backgroundState[name];
    }
    return Engine.init(analyticsId, backgroundState as PersistedState, keyringState);
  }
}

/** The backed-up vault, if there is one that is whole. */
async function readVaultFromBackup(): Promise<string | undefined> {
  const backup = await inTime(getVaultFromBackup(), 'getVaultFromBackup()');
  return backup.success && isWholeVault(backup.vault) ? backup.vault : undefined;
}
