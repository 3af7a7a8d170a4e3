import * as v from 'valibot';
import { CardProviderError, CardProviderErrorCode } from './errors';

/** Checks an answer against its schema. The error never contains the answer's content. */
export function readAnswer<Schema extends v.GenericSchema>(
  schema: Schema,
  answer: unknown,
  operation: string,
): v.InferOutput<Schema> {
  const result = v.safeParse(schema, answer);
  if (result.success) return result.output;
  throw new CardProviderError(CardProviderErrorCode.ServerError, `The answer to ${operation} cannot be used`);
}
