/*
 * Validates a decoded list of nonces as a whole: one malformed entry makes the result undefined
 * instead of throwing.
 */
import * as v from 'valibot';

const AnswerSchema = v.array(v.looseObject({ identifier: v.string(), nonce: v.string(), expires_in: v.number() }));

export function parseNonceAnswer(answer: unknown): v.InferOutput<typeof AnswerSchema> | undefined {
  const read = v.safeParse(AnswerSchema, answer);
  return read.success ? read.output : undefined;
}
