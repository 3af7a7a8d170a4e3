import { isYoungerThan } from '@nembra/controller-host';
import type { TransactionPayControllerMessenger } from '../types';

/** Far less than a delegation can be used for. */
const REUSED_FOR_MS = 10 * 60_000;

type Signed = Map<string, { signed: unknown; time: number }>;

/** It holds signatures, so it stays here, and goes with the wallet that has signed. */
const signedBy = new WeakMap<TransactionPayControllerMessenger, Signed>();

/**
 * Quotes are asked for again and again, and whoever got a signature of their own each time could use all of them: so all get
 * the same one.
 */
export async function reuseSigned<Value>({
  isUsable = () => true,
  key: parts,
  messenger,
  sign,
}: {
  /** Names all that was signed. */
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
