import * as v from 'valibot';
import { RequestError } from '../http';

/** What was sent, as the schema reads it; else the request is refused with 400 and the reason. */
export function readInput<Schema extends v.GenericSchema>(schema: Schema, sent: unknown): v.InferOutput<Schema> {
  const read = v.safeParse(schema, sent);
  if (!read.success) throw new RequestError(400, v.summarize(read.issues));
  return read.output;
}
