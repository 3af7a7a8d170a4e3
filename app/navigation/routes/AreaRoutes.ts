/**
 * The routes of one area of the app. `Names` may extend groups that several areas share, such as SHEET. `Literals` are
 * route names without an entry in the table. `Params` types the parameters of routes; the default is any object or
 * undefined. Never put a secret into parameters: the navigation state stores them.
 */
export type AreaRoutes<
  Names,
  Params extends OnlyFor<ValuesOf<Names> | Literals[number], Params> = unknown,
  Literals extends readonly string[] = [],
> = {
  names: Names;
  literals?: Literals;
  /** Exists only for type inference. */
  params?: Params;
};

export type ValuesOf<Group> = Group extends string
  ? Group
  : { [Key in keyof Group]: ValuesOf<Group[Key]> }[keyof Group];

/** Prevents an area from typing the parameters of another area's route. */
type OnlyFor<OwnName, Params> = [keyof Params] extends [OwnName] ? unknown : never;
