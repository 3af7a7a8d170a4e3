import { type Draft, enablePatches, freeze, type Patch, produceWithPatches } from 'immer';
import type { AnyMessenger, Messenger } from './Messenger';
import type { ControllerGetStateAction, ControllerStateChangeEvent } from './types';

enablePatches();

export type StatePropertyMetadata = {
  /** Whether the property is written to disk. Never set it for data that must be forgotten when the wallet locks. */
  persist: boolean;
  includeInStateLogs: boolean;
  includeInDebugSnapshot: boolean;
  usedInUi: boolean;
};

export type StateMetadata<State extends object> = {
  [Property in keyof State]-?: StatePropertyMetadata & {
    /** Returns what is written to disk, if it is not the whole value. */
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
 * The base class of every controller with state. The state is frozen and changes only through `update`, which
 * publishes "<name>:stateChange". The action "<name>:getState" returns it.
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
   * Changes the state: the function changes the draft, or returns a new state. Nothing is published when nothing has
   * changed.
   */
  protected update(change: (draft: Draft<State>) => State | undefined): void {
    const [state, patches] = produceWithPatches(this.#state, change as (draft: Draft<State>) => undefined);
    if (state === this.#state) return;
    this.#state = state;
    this.messenger.publish(`${this.name}:stateChange`, state, patches satisfies Patch[]);
  }

  /** Ends all subscriptions from and to this controller. */
  destroy(): void {
    this.messenger.unsubscribeAll();
    this.messenger.clearEventSubscriptions(`${this.name}:stateChange`);
  }
}
