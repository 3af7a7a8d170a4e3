import * as v from 'valibot';

/** A record from outside does not have its form. Names the first field that fails, and never what was in it. */
export class StructError extends Error {
  override readonly name = 'StructError';

  constructor(
    /** The field, such as "options.entropy.id"; empty for the value itself. */
    readonly path: string,
    expected: string,
  ) {
    super(`${path || 'The value'}: expected ${expected}`);
  }
}

export function assertStruct<Struct extends v.GenericSchema>(
  value: unknown,
  struct: Struct,
): asserts value is v.InferOutput<Struct> {
  parseStruct(value, struct);
}

/** The same, and gives the value as the structure reads it: without entries that cannot be used. */
export function parseStruct<Struct extends v.GenericSchema>(value: unknown, struct: Struct): v.InferOutput<Struct> {
  const { issues, output } = v.safeParse(struct, value, { abortEarly: true });
  if (issues) throw new StructError(v.getDotPath(issues[0]) ?? '', issues[0].expected ?? 'another value');
  return output;
}
