import { lockedApp } from '~/actions/user';
import { DEFAULT_LOCK_TIMEOUT, MIN_LOCK_TIMEOUT_IN_FRONT, NEVER_LOCK } from '~/constants/lockTimes';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { type AppPhase, appState } from '~/platform/app-state';
import { isPhoneAsking } from '~/platform/phone-question';
import { steadyClock } from '~/platform/steady-clock';
import { selectLockTime } from '~/selectors/settings';
import { AppLogger } from '~/util/logger';

/** Locks the wallet when the app has been in the background, or untouched in front, for the user's lock time. */
class AppLockManagerClass {
  #stop: (() => void) | undefined;
  #leftAt: { wallMs: number; steadyMs: number; leastMs: number } | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;

  /** Called after every unlock: starts the time until the wallet locks. */
  startListening(): void {
    this.#stop ??= appState.subscribe((phase) => this.#handlePhase(phase));
    // The unlock takes a while, and the user may have left the app meanwhile.
    if (appState.current() === 'background') this.#leave();
    else this.noteUse();
  }

  /** Called when the user touches the screen: restarts the time without use. */
  noteUse(): void {
    if (!this.#stop || this.#leftAt !== undefined) return;
    clearTimeout(this.#timer);
    this.#timer = setTimeout(
      // The lock time is read again here: the touch that started this timer may have set it to "never".
      () => getLockTime() === NEVER_LOCK || this.#lock(),
      Math.max(getLockTime(), MIN_LOCK_TIMEOUT_IN_FRONT),
    );
  }

  stopListening(): void {
    this.#stop?.();
    this.#stop = undefined;
    this.#forget();
  }

  #handlePhase(phase: AppPhase): void {
    if (phase === 'background') this.#leave();
    if (phase === 'active') this.#comeBack();
  }

  #leave(): void {
    // The phone's passcode prompt may cover the app during the unlock. That does not count as leaving the app.
    if (!EngineHolder.isUnlocked || this.#leftAt !== undefined) return;
    clearTimeout(this.#timer);
    // The phone's prompts also cover the app, and the wallet must still be unlocked when the user answers them.
    const leastMs = isPhoneAsking() ? DEFAULT_LOCK_TIMEOUT : 0;
    this.#leftAt = { wallMs: Date.now(), steadyMs: steadyClock.now(), leastMs };
    const lockTime = getLockTime(leastMs);
    if (lockTime === 0) this.#lock();
    else if (lockTime !== NEVER_LOCK) this.#timer = setTimeout(() => this.#lock(), lockTime);
  }

  // Timers sleep in the background, so two clocks are compared: a thief could set the phone's wall clock back.
  #comeBack(): void {
    if (this.#leftAt === undefined) return;
    const wallMs = Date.now() - this.#leftAt.wallMs;
    const awayMs = Math.max(wallMs, steadyClock.now() - this.#leftAt.steadyMs);
    const lockTime = getLockTime(this.#leftAt.leastMs);
    this.#forget();
    if (lockTime !== NEVER_LOCK && (awayMs >= lockTime || wallMs < 0)) this.#lock();
    else this.noteUse();
  }

  #forget(): void {
    this.#leftAt = undefined;
    clearTimeout(this.#timer);
  }

  async #lock(): Promise<void> {
    this.#forget();
    if (!EngineHolder.isUnlocked) return;
    const { KeyringController, SeedlessOnboardingController } = EngineHolder.context;
    // The keys of the social backup lead to those of the wallet. Locking them can hang on a silent network, so it is
    // not awaited.
    SeedlessOnboardingController.setLocked().catch((error) =>
      AppLogger.error(error, 'The keys of the social backup could not be locked'),
    );
    try {
      // The keyring locks first: any code that asks must see a locked wallet before the lock screen appears.
      await KeyringController.setLocked();
    } catch (error) {
      AppLogger.error(error, 'The keyring could not be locked');
    }
    ReduxService.store.dispatch(lockedApp());
  }
}

export const AppLockManager = new AppLockManagerClass();

function getLockTime(leastMs = 0): number {
  const lockTime = Number(selectLockTime(ReduxService.store.getState()));
  if (!Number.isFinite(lockTime)) return DEFAULT_LOCK_TIMEOUT;
  return lockTime === NEVER_LOCK ? NEVER_LOCK : Math.max(lockTime, leastMs);
}
