/**
 * What an area adds to the routes. `Names` may reach into groups that it shares with others, such as SHEET; `Literals`
 * stand for themselves, without an entry in the table. `Params` has a line for each route that the area knows better
 * than "any record or nothing". No secret ever travels there: parameters are kept with the navigation state.
 */
export type AreaRoutes<
  Names,
  Params extends OnlyFor<ValuesOf<Names> | Literals[number], Params> = unknown,
  Literals extends readonly string[] = [],
> = { names: Names; literals?: Literals /** For the compiler only. */; params?: Params };

export type ValuesOf<Group> = Group extends string
  ? Group
  : { [Key in keyof Group]: ValuesOf<Group[Key]> }[keyof Group];

/** An area cannot give parameters to the route of another. */
type OnlyFor<OwnName, Params> = [keyof Params] extends [OwnName] ? unknown : never;
