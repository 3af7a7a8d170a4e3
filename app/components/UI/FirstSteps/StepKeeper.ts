import {
  WALLET_HOME_ONBOARDING_FUND_RETURN_BALANCE_GRACE_MS as GRACE_MS,
  WALLET_HOME_ONBOARDING_POST_NAV_RESUME_HOLD_MS as HOLD_MS,
} from './steps';

export type HomeFacts = {
  isFocused: boolean;
  /** The account holds something, as far as the networks have told. */
  hasFunds: boolean;
  isWaitingForBalance: boolean;
  stepIndex: number;
};

type Pending = { isFundFlow: boolean; hasLeft: boolean };
type Timer = { what: 'grace' | 'resume' | 'funded'; id: ReturnType<typeof setTimeout> };

type Home = {
  advance: () => void;
  /** The step that is shown stays, whatever the list of steps says. */
  setHeld: (isHeld: boolean) => void;
  /** False as soon as another screen has been opened, before it is drawn. */
  isInFront: () => boolean;
};

/**
 * Decides when a step is done: when the user has come back from where its button has led, or when money has arrived. While
 * it holds the card, the step that is done stays in sight. Nothing moves on while another screen is in front.
 */
export class StepKeeper {
  readonly #home: Home;
  #facts: HomeFacts = { isFocused: false, hasFunds: false, isWaitingForBalance: true, stepIndex: 0 };
  #pending?: Pending;
  #timer?: Timer;

  constructor(home: Home) {
    this.#home = home;
  }

  /** Takes what the home knows now. */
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

  /** The step's button leads somewhere: the step waits for the way back. */
  defer({ isFundFlow }: { isFundFlow: boolean }): void {
    this.#stopTimer();
    this.#pending = { isFundFlow, hasLeft: false };
    this.#home.setHeld(true);
  }

  /** What the button has started is over. Where no screen has opened, as with a question of the phone, nobody comes back. */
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
