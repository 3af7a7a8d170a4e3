import {
  WALLET_HOME_ONBOARDING_FUND_RETURN_BALANCE_GRACE_MS as GRACE_MS,
  WALLET_HOME_ONBOARDING_POST_NAV_RESUME_HOLD_MS as HOLD_MS,
} from './steps';

export type HomeFacts = {
  isFocused: boolean;
  /** True once a balance is known and not zero. */
  hasFunds: boolean;
  isWaitingForBalance: boolean;
  stepIndex: number;
};

type Pending = { isFundFlow: boolean; hasLeft: boolean };
type Timer = { what: 'grace' | 'resume' | 'funded'; id: ReturnType<typeof setTimeout> };

type Home = {
  advance: () => void;
  /** While held, the current step stays visible even if the list of steps changes. */
  setHeld: (isHeld: boolean) => void;
  /** False as soon as another screen has been opened, even before it renders. */
  isInFront: () => boolean;
};

/**
 * Decides when a step is done: when the user returns from the screen that its button opened, or when funds arrive. The
 * finished step stays visible for a moment. Nothing advances while another screen is in front.
 */
export class StepKeeper {
  readonly #home: Home;
  #facts: HomeFacts = { isFocused: false, hasFunds: false, isWaitingForBalance: true, stepIndex: 0 };
  #pending?: Pending;
  #timer?: Timer;

  constructor(home: Home) {
    this.#home = home;
  }

  /** Receives the current state of the home. */
  update(facts: HomeFacts): void {
    this.#facts = facts;
    if (!facts.isFocused) {
      if (this.#pending) this.#pending.hasLeft = true;
      this.#stopTimer();
      this.#home.setHeld(false);
      return;
    }
    if (this.#pending) {
      this.#resume(this.#pending);
      return;
    }
    const isFunded = facts.stepIndex === 0 && facts.hasFunds && !facts.isWaitingForBalance;
    if (isFunded && this.#timer?.what !== 'funded') this.#holdAndAdvance('funded');
    if (!isFunded && this.#timer?.what === 'funded') {
      this.#stopTimer();
      this.#home.setHeld(false);
    }
  }

  /** The step's button opens another screen, so the step waits for the user to return. */
  defer({ isFundFlow }: { isFundFlow: boolean }): void {
    this.#stopTimer();
    this.#pending = { isFundFlow, hasLeft: false };
    this.#home.setHeld(true);
  }

  /**
   * The button's action has ended. If it opened no screen, for example only a system dialog, there is no return to wait
   * for.
   */
  settle({ isDone }: { isDone: boolean }): void {
    if (!this.#pending || this.#pending.hasLeft || !this.#home.isInFront()) return;
    this.#pending = undefined;
    if (isDone) this.#holdAndAdvance('resume');
    else {
      this.#home.setHeld(false);
      this.update(this.#facts);
    }
  }

  destroy(): void {
    this.#stopTimer();
    this.#pending = undefined;
  }

  #resume(pending: Pending): void {
    if (!pending.hasLeft || this.#timer?.what === 'resume') return;
    if (!pending.isFundFlow || this.#facts.hasFunds) this.#holdAndAdvance('resume');
    else if (this.#timer?.what !== 'grace') {
      this.#startTimer('grace', GRACE_MS, () => {
        this.#pending = undefined;
        this.#home.setHeld(false);
      });
    }
  }

  #holdAndAdvance(what: 'resume' | 'funded'): void {
    this.#home.setHeld(true);
    this.#startTimer(what, HOLD_MS, () => {
      this.#pending = undefined;
      this.#home.setHeld(false);
      this.#home.advance();
    });
  }

  #startTimer(what: Timer['what'], delayMs: number, run: () => void): void {
    this.#stopTimer();
    const id = setTimeout(() => {
      this.#timer = undefined;
      run();
    }, delayMs);
    this.#timer = { what, id };
  }

  #stopTimer(): void {
    clearTimeout(this.#timer?.id);
    this.#timer = undefined;
  }
}
