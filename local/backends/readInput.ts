import * as v from 'valibot';
import { RequestError } from '../http';

/** Parses a request's input with a schema. Throws a 400 with the reason if it doesn't match. */
export function readInput<Schema extends v.GenericSchema>(schema: Schema, sent: unknown): v.InferOutput<Schema> {
  const read = v.safeParse(schema, sent);
  if (!read.success) throw new RequestError(400, v.summarize(read.issues));
  return read.output;
}
