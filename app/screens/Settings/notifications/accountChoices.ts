import { setAccountNotificationsEnabled } from '~/actions/notificationServices';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';
import { tellUnchanged } from './tellUnchanged';

/** A choice that is not confirmed as stored yet. */
type Choice = { address: string; isOn: boolean; isWritten?: boolean };
type Choices = ReadonlyMap<string, Choice>;

export const toKey = (address: string) => address.toLowerCase();

/**
 * The accounts that cause notifications. Only one write runs at a time, and the next one includes all changes made
 * meanwhile, so the stored state ends up as the last taps left it.
 */
class AccountChoices {
  #choices: Choices = new Map();
  #isWriting = false;
  readonly #listeners = new Set<() => void>();

  readonly read = (): Choices => this.#choices;

  readonly subscribe = (listener: () => void): (() => void) => {
    // Choices stored while no listener was present can be read from the stored state.
    if (this.#listeners.size === 0) this.#keep(({ isWritten }) => !isWritten);
    this.#listeners.add(listener);
    return () => {
      this.#listeners.delete(listener);
    };
  };

  choose(addresses: string[], isOn: boolean): void {
    this.#replace(
      new Map([...this.#choices, ...addresses.map((address) => [toKey(address), { address, isOn }] as const)]),
    );
    void this.#writeAll();
  }

  /** After that, a switch follows the stored state, including changes from another phone. */
  settle(stored: ReadonlySet<string>): void {
    this.#keep(({ address, isOn, isWritten }) => !isWritten || stored.has(toKey(address)) !== isOn);
  }

  #keep(isKept: (choice: Choice) => boolean): void {
    const kept = [...this.#choices].filter(([, choice]) => isKept(choice));
    if (kept.length < this.#choices.size) this.#replace(new Map(kept));
  }

  #replace(next: Choices): void {
    this.#choices = next;
    for (const listener of this.#listeners) listener();
  }

  async #writeAll(): Promise<void> {
    if (this.#isWriting) return;
    this.#isWriting = true;
    for (let batch = this.#listUnwritten(); batch.length > 0; batch = this.#listUnwritten()) {
      await this.#write(batch.filter(({ isOn }) => isOn));
      await this.#write(batch.filter(({ isOn }) => !isOn));
    }
    this.#isWriting = false;
  }

  #listUnwritten = () => [...this.#choices.values()].filter(({ isWritten }) => !isWritten);

  async #write(batch: Choice[]): Promise<void> {
    const [first] = batch;
    if (!first) return;
    let isWritten = true;
    try {
      await setAccountNotificationsEnabled(
        batch.map(({ address }) => address),
        first.isOn,
      );
    } catch (error) {
      AppLogger.log('The accounts that notify could not be changed', error);
      isWritten = false;
      tellUnchanged();
    }
    const next = new Map(this.#choices);
    for (const choice of batch) {
      const key = toKey(choice.address);
      // A newer choice has replaced this one, and will be written separately.
      if (next.get(key) !== choice) continue;
      if (isWritten) next.set(key, { ...choice, isWritten });
      else next.delete(key);
    }
    this.#replace(next);
  }
}

const choicesOfEngines = new WeakMap<object, AccountChoices>();

/**
 * Shared, because the choices outlive the screen: if it opens during a write, it shows what was chosen, and its own
 * writes wait.
 */
export function getAccountChoices(): AccountChoices {
  const engine = EngineHolder.context.NotificationServicesController;
  const choices = choicesOfEngines.get(engine) ?? new AccountChoices();
  choicesOfEngines.set(engine, choices);
  return choices;
}
