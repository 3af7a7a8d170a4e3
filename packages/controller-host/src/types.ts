import type { Patch } from 'immer';

type Name = `${string}:${string}`;

export type ActionConstraint = { type: Name; handler: (...args: never[]) => unknown };
export type EventConstraint = { type: Name; payload: unknown[] };

export type ActionHandler<Action extends ActionConstraint, Type extends Action['type']> = Extract<
  Action,
  { type: Type }
>['handler'];
export type ActionParameters<Action extends ActionConstraint, Type extends Action['type']> = Parameters<
  ActionHandler<Action, Type>
>;
export type ActionResult<Action extends ActionConstraint, Type extends Action['type']> = ReturnType<
  ActionHandler<Action, Type>
>;
export type EventPayload<Event extends EventConstraint, Type extends Event['type']> = Extract<
  Event,
  { type: Type }
>['payload'];

/** The names of actions or events in a messenger's own namespace. */
export type OwnName<Namespace extends string, Member extends { type: Name }> = Extract<
  Member['type'],
  `${Namespace}:${string}`
>;
export type OwnActionName<Namespace extends string, Action extends ActionConstraint> =
  OwnName<Namespace, Action> extends `${Namespace}:${infer Method}` ? Method : never;

/**
 * The actions "<Namespace>:<method>" of a client, derived from its class or from a record of its methods:
 * `ActionsOf<'ClientController', ClientController, 'setUiOpen'>`.
 */
export type ActionsOf<
  Namespace extends string,
  Methods,
  Method extends keyof Methods & string = keyof Methods & string,
> = {
  [Key in Method]: {
    type: `${Namespace}:${Key}`;
    handler: Methods[Key] extends (...args: never[]) => unknown ? Methods[Key] : never;
  };
}[Method];

/**
 * The events "<Namespace>:<name>" of a client, derived from a record of their payloads: `{ unlock: []; changed: [id:
 * string] }`.
 */
export type EventsOf<Namespace extends string, Payloads extends Record<string, unknown[]>> = {
  [Key in keyof Payloads & string]: { type: `${Namespace}:${Key}`; payload: Payloads[Key] };
}[keyof Payloads & string];

export type ControllerGetStateAction<Namespace extends string, State> = {
  type: `${Namespace}:getState`;
  handler: () => State;
};

export type ControllerStateChangeEvent<Namespace extends string, State> = {
  type: `${Namespace}:stateChange`;
  payload: [state: State, patches: Patch[]];
};

/** The methods of the phone's secure storage that controllers use. */
export type SecretStorage = {
  read(key: string): Promise<string | undefined>;
  write(key: string, secret: string): Promise<void>;
  remove(key: string): Promise<void>;
};
