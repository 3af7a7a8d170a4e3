import { isYoungerThan } from '@nembra/controller-host';
import type { TransactionPayControllerMessenger } from '../types';

/** Much shorter than a delegation's lifetime. */
const REUSED_FOR_MS = 10 * 60_000;

type Signed = Map<string, { signed: unknown; time: number }>;

/** Contains signatures, so it is kept in memory only, and ends with the wallet that signed. */
const signedBy = new WeakMap<TransactionPayControllerMessenger, Signed>();

/**
 * Reuses a signature for repeated requests of the same quote: a service that got a new one each time could use all of
 * them.
 */
export async function reuseSigned<Value>({
  isUsable = () => true,
  key: parts,
  messenger,
  sign,
}: {
  /** Identifies everything that was signed. */
  key: readonly unknown[];
  messenger: TransactionPayControllerMessenger;
  sign(): Promise<Value>;
  isUsable?(signed: Value): boolean | Promise<boolean>;
}): Promise<Value> {
  const known: Signed = signedBy.get(messenger) ?? new Map();
  signedBy.set(messenger, known);
  for (const [key, { time }] of known) if (!isYoungerThan(REUSED_FOR_MS, time)) known.delete(key);
  const key = JSON.stringify(parts);
  const earlier = known.get(key) as { signed: Value } | undefined;
  if (earlier && (await isUsable(earlier.signed))) return earlier.signed;
  const signed = await sign();
  known.set(key, { signed, time: Date.now() });
  return signed;
}
