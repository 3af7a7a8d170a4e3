import type {
  ActionConstraint,
  ActionHandler,
  ActionParameters,
  ActionResult,
  EventConstraint,
  EventPayload,
  OwnActionName,
  OwnName,
} from './types';

export type MessengerOptions<Namespace extends string> = {
  /** The owner's name: only actions and events with this prefix can be registered and published. */
  namespace: Namespace;
  /** The messenger whose bus this one joins. Without a parent it creates its own bus and can use everything on it. */
  parent?: RootMessenger;
  /** Receives the errors of subscribers; by default the parent's function. */
  captureException?: (error: unknown) => void;
};

export type EventHandler<Event extends EventConstraint, Type extends Event['type']> = (
  ...payload: EventPayload<Event, Type>
) => unknown;

export type Capabilities<Action extends ActionConstraint, Event extends EventConstraint> = {
  actions?: readonly Action['type'][];
  events?: readonly Event['type'][];
};

/**
 * The message bus between controllers and services, with named actions (calls with a result) and named events. A
 * messenger can use only the names of its own namespace and those that were delegated to it. The owner of an action
 * is looked up with each call, so it may be created after its callers.
 */
export class Messenger<
  Namespace extends string,
  Action extends ActionConstraint = never,
  Event extends EventConstraint = never,
> {
  readonly #namespace: Namespace;
  readonly #bus: Bus;
  readonly #reachesWholeBus: boolean;
  readonly #actionGrants = new Map<string, AnyMessenger>();
  readonly #eventGrants = new Map<string, AnyMessenger>();

  constructor({ namespace, parent, captureException }: MessengerOptions<Namespace>) {
    this.#namespace = namespace;
    this.#reachesWholeBus = !parent;
    this.#bus = parent ? (parent as AnyMessenger).#bus : new Bus(captureException ?? throwLater);
  }

  /** Calls the action's handler and returns its result. */
  call<Type extends Action['type']>(type: Type, ...args: ActionParameters<Action, Type>): ActionResult<Action, Type> {
    const handler = this.#busOf('action', type).handlers.get(type);
    if (!handler) throw new Error(`A handler for ${type} has not been registered`);
    return handler(...args) as ActionResult<Action, Type>;
  }

  registerActionHandler<Type extends OwnName<Namespace, Action>>(
    type: Type,
    handler: ActionHandler<Action, Type>,
  ): void {
    this.#checkOwn(type);
    if (this.#bus.handlers.has(type)) throw new Error(`A handler for ${type} has already been registered`);
    this.#bus.handlers.set(type, handler as UnknownFunction);
  }

  /** Registers methods of the client as actions: `setUiOpen` becomes "<Namespace>:setUiOpen". */
  registerMethodActionHandlers<Method extends OwnActionName<Namespace, Action>>(
    client: { [Name in Method]: ActionHandler<Action, `${Namespace}:${Name}`> },
    methods: readonly Method[],
  ): void {
    for (const method of methods) {
      // Looked up with each call, so that a method replaced on the instance takes effect.
      const handler = (...args: unknown[]) => (client as Record<Method, UnknownFunction>)[method](...args);
      this.registerActionHandler(
        `${this.#namespace}:${method}` as OwnName<Namespace, Action>,
        handler as ActionHandler<Action, OwnName<Namespace, Action>>,
      );
    }
  }

  unregisterActionHandler(type: OwnName<Namespace, Action>): void {
    this.#checkOwn(type);
    this.#bus.handlers.delete(type);
  }

  /** Whether this messenger may call the action and a handler is registered. */
  canCall(type: string): boolean {
    return this.#reaches('action', type) && this.#busOf('action', type).handlers.has(type);
  }

  publish<Type extends OwnName<Namespace, Event>>(type: Type, ...payload: EventPayload<Event, Type>): void {
    this.#checkOwn(type);
    this.#bus.publish(type, payload);
  }

  /** Sets the payload that an event would have now, so that selectors can compare the first event with it. */
  registerInitialEventPayload<Type extends OwnName<Namespace, Event>>(
    type: Type,
    getPayload: () => EventPayload<Event, Type>,
  ): void {
    this.#checkOwn(type);
    this.#bus.initialPayloads.set(type, getPayload);
  }

  subscribe<Type extends Event['type']>(type: Type, handler: EventHandler<Event, Type>): void;
  /**
   * With a selector, the handler runs only when the value selected from the first payload value changes. Declare the
   * type of the handler's first parameter, unless the selector is a named function.
   */
  subscribe<Type extends Event['type'], Selected>(
    type: Type,
    handler: (value: Selected, previous: Selected | undefined) => unknown,
    selector: (payload: EventPayload<Event, Type>[0]) => Selected,
  ): void;
  subscribe(type: Event['type'], handler: UnknownFunction, selector?: UnknownFunction): void {
    const bus = this.#busOf('event', type);
    const initialPayload = selector && bus.initialPayloads.get(type)?.();
    bus.subscribe(type, {
      subscriber: this,
      handler,
      selector,
      previous: initialPayload && selector(...initialPayload),
    });
  }

  /** Runs the handler for the first event that meets the criteria, then ends the subscription. */
  subscribeOnceIf<Type extends Event['type']>(
    type: Type,
    handler: EventHandler<Event, Type>,
    criteria: (...payload: EventPayload<Event, Type>) => boolean,
  ): void {
    const handleOnce: EventHandler<Event, Type> = (...payload) => {
      if (!criteria(...payload)) return;
      this.unsubscribe(type, handleOnce);
      return handler(...payload);
    };
    this.subscribe(type, handleOnce);
  }

  /** Resolves with the payload of the next event. */
  waitUntil<Type extends Event['type']>(type: Type): Promise<EventPayload<Event, Type>> {
    return new Promise((resolve) => {
      this.subscribeOnceIf(
        type,
        (...payload) => resolve(payload),
        () => true,
      );
    });
  }

  unsubscribe<Type extends Event['type']>(
    type: Type,
    // A handler that was subscribed with a selector receives the selected values.
    handler: EventHandler<Event, Type> | ((...selected: never[]) => unknown),
  ): void {
    // The event may have been revoked meanwhile, together with its subscriptions.
    if (this.#reaches('event', type)) this.#busOf('event', type).unsubscribe(type, this, handler as UnknownFunction);
  }

  /** Removes all subscribers of one of the owner's events. */
  clearEventSubscriptions(type: OwnName<Namespace, Event>): void {
    this.#checkOwn(type);
    this.#bus.subscriptions.delete(type);
  }

  unsubscribeAll(): void {
    const grantedBuses = [...this.#eventGrants.keys()].map((type) => this.#busOf('event', type));
    for (const bus of new Set([this.#bus, ...grantedBuses])) {
      for (const type of bus.subscriptions.keys()) bus.unsubscribe(type, this);
    }
  }

  /** Reports an error that does not stop the work. */
  captureException(error: unknown): void {
    this.#bus.captureException(error);
  }

  /** Allows another messenger to use actions and events outside its namespace. */
  delegate<ToNamespace extends string, ToAction extends ActionConstraint, ToEvent extends EventConstraint>({
    messenger,
    actions = [],
    events = [],
  }: { messenger: Messenger<ToNamespace, ToAction, ToEvent> } & Capabilities<ToAction, ToEvent>): void {
    for (const type of actions) this.#checkReach('action', type);
    for (const type of events) this.#checkReach('event', type);
    for (const type of actions) messenger.#actionGrants.set(type, this as AnyMessenger);
    for (const type of events) messenger.#eventGrants.set(type, this as AnyMessenger);
  }

  /** Revokes what `delegate` has allowed, and ends the subscriptions that depend on it. */
  revoke<ToNamespace extends string, ToAction extends ActionConstraint, ToEvent extends EventConstraint>({
    messenger,
    actions = [],
    events = [],
  }: { messenger: Messenger<ToNamespace, ToAction, ToEvent> } & Capabilities<ToAction, ToEvent>): void {
    for (const type of actions) messenger.#actionGrants.delete(type);
    for (const type of events) {
      if (!messenger.#eventGrants.has(type)) continue;
      messenger.#busOf('event', type).unsubscribe(type, messenger);
      messenger.#eventGrants.delete(type);
    }
  }

  #isOwn(type: string): boolean {
    return type.startsWith(`${this.#namespace}:`);
  }

  #reaches(kind: 'action' | 'event', type: string): boolean {
    const grants = kind === 'action' ? this.#actionGrants : this.#eventGrants;
    return this.#isOwn(type) || this.#reachesWholeBus || grants.has(type);
  }

  #checkOwn(type: string): void {
    if (!this.#isOwn(type)) throw new Error(`${type} does not belong to ${this.#namespace}`);
  }

  #checkReach(kind: 'action' | 'event', type: string): void {
    if (!this.#reaches(kind, type)) throw new Error(`${this.#namespace} may not use the ${kind} ${type}`);
  }

  // A delegated name leads to the messenger that delegated it, and from there to the owner's bus.
  #busOf(kind: 'action' | 'event', type: string): Bus {
    this.#checkReach(kind, type);
    const grants = kind === 'action' ? this.#actionGrants : this.#eventGrants;
    const giver = this.#isOwn(type) ? undefined : grants.get(type);
    return giver ? giver.#busOf(kind, type) : this.#bus;
  }
}

// biome-ignore lint/suspicious/noExplicitAny: no other type covers a messenger with any actions and events.
export type AnyMessenger = Messenger<string, any, any>;

/** The methods that a messenger factory needs of its parent messenger. No action can be called through them. */
export type RootMessenger = Pick<AnyMessenger, 'delegate' | 'revoke'>;

type UnknownFunction = (...args: unknown[]) => unknown;

type Subscription = {
  subscriber: object;
  handler: UnknownFunction;
  selector?: UnknownFunction;
  previous?: unknown;
};

class Bus {
  readonly handlers = new Map<string, UnknownFunction>();
  readonly subscriptions = new Map<string, Set<Subscription>>();
  readonly initialPayloads = new Map<string, () => unknown[]>();
  readonly #waiting = new Map<string, unknown[][]>();

  constructor(readonly captureException: (error: unknown) => void) {}

  subscribe(type: string, subscription: Subscription): void {
    const subscriptions = this.subscriptions.get(type) ?? new Set();
    this.subscriptions.set(type, subscriptions.add(subscription));
  }

  unsubscribe(type: string, subscriber: object, handler?: UnknownFunction): void {
    const subscriptions = this.subscriptions.get(type) ?? [];
    for (const subscription of subscriptions) {
      if (subscription.subscriber !== subscriber || (handler && subscription.handler !== handler)) continue;
      this.subscriptions.get(type)?.delete(subscription);
    }
  }

  publish(type: string, payload: unknown[]): void {
    // A subscriber may publish the same event again. Delivered at once, the newer state would reach the other
    // subscribers first, and they would keep the older one.
    const waiting = this.#waiting.get(type);
    if (waiting) {
      waiting.push(payload);
      return;
    }
    const queue = [payload];
    this.#waiting.set(type, queue);
    for (const next of queue) this.#deliver(type, next);
    this.#waiting.delete(type);
  }

  #deliver(type: string, payload: unknown[]): void {
    for (const subscription of [...(this.subscriptions.get(type) ?? [])]) {
      if (!this.subscriptions.get(type)?.has(subscription)) continue;
      try {
        const result = notify(subscription, payload);
        if (result instanceof Promise) result.catch(this.captureException);
      } catch (error) {
        this.captureException(error);
      }
    }
  }
}

function notify(subscription: Subscription, payload: unknown[]): unknown {
  const { handler, selector, previous } = subscription;
  if (!selector) return handler(...payload);
  const selected = selector(payload[0]);
  if (Object.is(selected, previous)) return undefined;
  subscription.previous = selected;
  return handler(selected, previous);
}

// Without a function for errors, the error is thrown later, so that the publisher does not receive it.
function throwLater(error: unknown): void {
  setTimeout(() => {
    throw error;
  });
}
