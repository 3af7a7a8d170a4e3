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
import type { StartupFailure } from '~/reducers/user/types';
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
  /** Starts without keys, but only if the vault is lost. The vault's file is then removed. */
  givesUpLostVault?: boolean;
};

class LostVaultError extends Error {
  override readonly name = 'LostVaultError';

  constructor(readonly hasSocialLogin: boolean) {
    super('The vault is damaged and has no backup');
  }
}

type UpdateKey = keyof EngineState | typeof INIT_BG_STATE_KEY;

/** Starts the Engine from the stored state, and copies its changes to the store and to the disk. */
class EngineServiceClass {
  /** Whether the store has the running Engine's state. */
  engineInitialized = false;
  /** Why the last start failed. If the vault is lost, another attempt will not help. */
  startupFailure: StartupFailure = 'other';
  readonly updateBatcher = new UpdateBatcher<UpdateKey>((key, isLast) => {
    const action = key === INIT_BG_STATE_KEY ? initBgState() : updateBgState({ key });
    // Every selector on the screen runs at each notification of the store, so only the last of these changes notifies.
    ReduxService.store.dispatch(isLast ? action : { ...action, meta: { [SHOULD_AUTOBATCH]: true } });
  });
  #starting: Promise<boolean> | undefined;
  /** The current step of the start. */
  #stage = '';

  /** Resolves with whether the Engine runs. After a failure it may be called again. */
  start(options: StartOptions = {}): Promise<boolean> {
    this.#starting ??= this.#start(options).finally(() => {
      this.#starting = undefined;
    });
    return this.#starting;
  }

  /** Copies every pending change to the store. */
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
        // A client may still change its state while the Engine is ending.
        if (!this.engineInitialized) return;
        this.updateBatcher.add(name);
        // A new request must appear on the screen at once.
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
   * Rebuilds the Engine with the last backup of the vault; all other states come from the disk. Without a usable
   * backup the running Engine is left alone.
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
    try {
      // A previous Engine may still be writing its last changes.
      await Engine.destroyEngine();
      await this.#build(options);
      fileStorage.removeLeftovers().catch((error) => AppLogger.error(error, 'Unfinished files could not be removed'));
      return true;
    } catch (error) {
      AppLogger.error(error, `The Engine did not start: ${this.#stage}`);
      logStartupFailureToNative(error, this.#stage);
      this.startupFailure = toStartupFailure(error);
      await Engine.destroyEngine();
      return false;
    }
  }

  /** Builds the Engine from the stored state, with the given vault in place of the stored one. */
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
      if (!givesUpLostVault) throw new LostVaultError(Boolean(backgroundState.SeedlessOnboardingController?.vault));
      // An Engine without keys writes no new vault, so the next start would find the damaged file again.
      await fileStorage.remove(toStorageFileName(persistKeyOf('KeyringController')));
      unresolvedControllerNames.delete('KeyringController');
    }
    // Without its stored vault, the Engine would look like a new install.
    if (unresolvedControllerNames.has('KeyringController')) throw new Error('The vault could not be read');

    this.#stage = 'getAnalyticsId';
    const analyticsId = await getAnalyticsId(backgroundState.AnalyticsController?.analyticsId);
    this.#stage = 'Engine.init';
    const keyringState = vault ? { keyrings: [], vault, isUnlocked: false } : undefined;
    const engine = await initEngine(analyticsId, backgroundState, unresolvedControllerNames, keyringState);
    this.#stage = 'initializeControllers';
    this.initializeControllers(engine, backgroundState, unresolvedControllerNames);
    // If this fails, the vault is still in the backup.
    if (vault) await flushPersistence('KeyringController').catch(() => undefined);
  }
}

export const EngineService = new EngineServiceClass();

/** These states hold keys, so they are never replaced without the user's consent. */
const KEY_HOLDERS = ['KeyringController', 'SeedlessOnboardingController'];

/**
 * Builds the Engine. States that it cannot be built from are left out and kept in separate files, and the user is
 * told.
 */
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
      // If a state cannot be set aside, for example on a full disk, its file stays where it is.
      await setAside(name, JSON.stringify(backgroundState[name])).catch(() => unresolvedControllerNames.add(name));
      delete backgroundState[name];
    }
    return Engine.init(analyticsId, backgroundState as PersistedState, keyringState);
  }
}

function toStartupFailure(error: unknown): StartupFailure {
  if (!(error instanceof LostVaultError)) return 'other';
  return error.hasSocialLogin ? 'social-vault-lost' : 'vault-lost';
}

/** Returns the backed-up vault if there is an undamaged one. */
async function readVaultFromBackup(): Promise<string | undefined> {
  const backup = await inTime(getVaultFromBackup(), 'getVaultFromBackup()');
  return backup.success && isWholeVault(backup.vault) ? backup.vault : undefined;
}
