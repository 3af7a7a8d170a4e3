import { type Draft, enablePatches, freeze, type Patch, produceWithPatches } from 'immer';
import type { AnyMessenger, Messenger } from './Messenger';
import type { ControllerGetStateAction, ControllerStateChangeEvent } from './types';

enablePatches();

export type StatePropertyMetadata = {
  /** Written to disk with the controller's state. Never set for anything that must not outlive an unlock. */
  persist: boolean;
  includeInStateLogs: boolean;
  includeInDebugSnapshot: boolean;
  usedInUi: boolean;
};

export type StateMetadata<State extends object> = {
  [Property in keyof State]-?: StatePropertyMetadata & {
    /** The part of a persistent property that is written, where it is not the whole. */
    toStored?(value: State[Property]): unknown;
  };
};

export type BaseControllerOptions<Name extends string, State extends object, ControllerMessenger> = {
  name: Name;
  metadata: StateMetadata<State>;
  messenger: ControllerMessenger;
  state: State;
};

/**
 * The base of every client that has state. The state is frozen; it changes only through `update`, which then publishes
 * "<name>:stateChange". Answers "<name>:getState".
 */
export class BaseController<
  Name extends string,
  State extends object,
  ControllerMessenger extends AnyMessenger = Messenger<
    Name,
    ControllerGetStateAction<Name, State>,
    ControllerStateChangeEvent<Name, State>
  >,
> {
  readonly name: Name;
  readonly metadata: StateMetadata<State>;
  protected readonly messenger: ControllerMessenger;
  #state: State;

  constructor({ name, metadata, messenger, state }: BaseControllerOptions<Name, State, ControllerMessenger>) {
    this.name = name;
    this.metadata = metadata;
    this.messenger = messenger;
    this.#state = freeze(state, true);
    messenger.registerActionHandler(`${name}:getState`, () => this.state);
    messenger.registerInitialEventPayload(`${name}:stateChange`, () => [this.state, []]);
  }

  get state(): State {
    return this.#state;
  }

  /**
   * Changes the state: the function alters the working copy, or returns a whole new state. Nothing is published when
   * nothing changed.
   */
  protected update(change: (draft: Draft<State>) => State | undefined): void {
    const [state, patches] = produceWithPatches(this.#state, change as (draft: Draft<State>) => undefined);
    if (state === this.#state) return;
    this.#state = state;
    this.messenger.publish(`${this.name}:stateChange`, state, patches satisfies Patch[]);
  }

  /** Ends the controller: it hears nothing any more, and nobody hears of its state. */
  destroy(): void {
    this.messenger.unsubscribeAll();
    this.messenger.clearEventSubscriptions(`${this.name}:stateChange`);
  }
}
