import { rpcErrors } from '@nembra/primitives';
import * as v from 'valibot';

/** Returns the parameters with their defaults. The error names what is wrong, but never contains a value. */
export function validateParams<Schema extends v.GenericSchema>(
  schema: Schema,
  params: unknown,
  complaint = 'Invalid params',
): v.InferOutput<Schema> {
  // The library treats an array as an object without fields.
  if (Array.isArray(params)) throw rpcErrors.invalidParams(`${complaint}: expected Object.`);
  const { issues, output } = safeParse(schema, params);
  if (issues) throw rpcErrors.invalidParams(`${complaint}: ${describeIssue(issues[0])}.`);
  return output;
}

function safeParse<Schema extends v.GenericSchema>(schema: Schema, params: unknown): v.SafeParseResult<Schema> {
  try {
    return v.safeParse(schema, params, { abortEarly: true });
  } catch {
    throw rpcErrors.internal();
  }
}

/** The library's own messages contain the value. */
export function describeIssue(issue: v.BaseIssue<unknown>): string {
  const path = v.getDotPath(issue);
  const isOwnMessage = issue.type === 'check' || issue.type === 'raw_check';
  const reason = isOwnMessage ? issue.message : `expected ${issue.expected ?? 'another value'}`;
  return path ? `${path}: ${reason}` : reason;
}
