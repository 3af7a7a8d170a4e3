import {
  type ActionConstraint,
  type ActionHandler,
  type AnyMessenger,
  type Capabilities,
  type EventConstraint,
  type EventPayload,
  Messenger,
} from '@nembra/controller-host';

export type FakeHandlers<Action extends ActionConstraint> = {
  [Type in Action['type']]?: ActionHandler<Action, Type>;
};

/**
 * A root messenger with which a test simulates the neighbours of a client.
 *
 *     const root = new TestRootMessenger<ClientActions, ClientEvents>();
 *     root.answer({ 'AccountsController:getSelectedAccount': () => account });
 *     const messenger = root.createChild('TokensController', { actions: ['AccountsController:getSelectedAccount'] });
 *     root.publishAs('KeyringController:unlock');
 */
export class TestRootMessenger<
  Action extends ActionConstraint = ActionConstraint,
  Event extends EventConstraint = EventConstraint,
> extends Messenger<'Root', Action, Event> {
  readonly #neighbours = new Map<string, AnyMessenger>();

  constructor(options: { captureException?: (error: unknown) => void } = {}) {
    super({ namespace: 'Root', ...options });
  }

  /** Handles actions in place of their owners; a later handler replaces an earlier one. */
  answer(handlers: FakeHandlers<Action>): void {
    for (const [type, handler] of Object.entries(handlers)) {
      const neighbour = this.#neighbourOf(type);
      neighbour.unregisterActionHandler(type);
      neighbour.registerActionHandler(type, handler);
    }
  }

  /** Publishes an event in place of its owner. */
  publishAs<Type extends Event['type']>(type: Type, ...payload: EventPayload<Event, Type>): void {
    this.#neighbourOf(type).publish(type, ...payload);
  }

  /** Creates a client's messenger that may use only the given actions and events of others. */
  createChild<Namespace extends string>(
    namespace: Namespace,
    { actions, events }: Capabilities<Action, Event> = {},
  ): Messenger<Namespace, Action, Event> {
    const messenger = new Messenger<Namespace, Action, Event>({ namespace, parent: this });
    this.delegate({ messenger, actions, events });
    return messenger;
  }

  #neighbourOf(type: string): AnyMessenger {
    const namespace = type.slice(0, type.indexOf(':'));
    const neighbour = this.#neighbours.get(namespace) ?? new Messenger({ namespace, parent: this });
    this.#neighbours.set(namespace, neighbour);
    return neighbour;
  }
}

/** The root messenger that simulates the neighbours of the client with this messenger. */
export type TestRootMessengerOf<ClientMessenger> =
  ClientMessenger extends Messenger<string, infer Action, infer Event> ? TestRootMessenger<Action, Event> : never;
