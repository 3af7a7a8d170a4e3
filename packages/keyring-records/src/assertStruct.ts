import * as v from 'valibot';

/** Thrown for a record with an invalid format. It names the first invalid field, but never its value. */
export class StructError extends Error {
  override readonly name = 'StructError';

  constructor(
    /** The field, such as "options.entropy.id"; empty for the whole value. */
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

/** Like `assertStruct`, but returns the parsed value, without unusable entries. */
export function parseStruct<Struct extends v.GenericSchema>(value: unknown, struct: Struct): v.InferOutput<Struct> {
  const { issues, output } = v.safeParse(struct, value, { abortEarly: true });
  if (issues) throw new StructError(v.getDotPath(issues[0]) ?? '', issues[0].expected ?? 'another value');
  return output;
}
