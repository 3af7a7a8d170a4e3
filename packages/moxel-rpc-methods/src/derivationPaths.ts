import { MOXEL_ENTROPY_PURPOSE } from '@nembra/keyring-controller';
import { isObject } from '@nembra/primitives';

export const Curves = { Secp256k1: 'secp256k1', Ed25519: 'ed25519' } as const;
export type Curve = (typeof Curves)[keyof typeof Curves];

/** A derivation path as a Moxel writes it: "m", then its steps, with "'" after a hardened one. */
export type DerivationPath = { path: string[]; curve: Curve };

const MOST_STEPS = 10;
const STEP = /^(0|[1-9]\d{0,9})'?$/;
const FIRST_HARDENED = 2 ** 31;

/** The coin type of the wallet's own accounts. */
const ETHEREUM_COIN_TYPE = 60;

export function isCoinTypeAllowed(coinType: unknown): coinType is number {
  const isIndex = Number.isInteger(coinType) && Number(coinType) >= 0 && Number(coinType) < FIRST_HARDENED;
  return isIndex && coinType !== ETHEREUM_COIN_TYPE;
}

/**
 * Whether a Moxel may hold a key of this path at all. A node's key gives access to all keys below it, so the path
 * must contain at least a purpose and a coin type. Both must be hardened, since a key below an unhardened step
 * reveals the one above.
 */
export function isDerivationPathAllowed(value: unknown): value is DerivationPath {
  if (!isObject(value) || !Array.isArray(value.path)) return false;
  const { path, curve } = value as { path: unknown[]; curve: unknown };
  const [root, ...steps] = path;
  const isEd25519 = curve === Curves.Ed25519;
  if (root !== 'm' || steps.length < 2 || steps.length > MOST_STEPS) return false;
  if (curve !== Curves.Secp256k1 && !isEd25519) return false;
  const isWellFormed = steps.every(
    (step, depth) =>
      typeof step === 'string' &&
      STEP.test(step) &&
      Number.parseInt(step, 10) < FIRST_HARDENED &&
      // Ed25519 has only hardened steps.
      (step.endsWith("'") || (depth >= 2 && !isEd25519)),
  );
  if (!isWellFormed) return false;
  const [purpose, coinType] = steps.map((step) => Number.parseInt(step as string, 10));
  // The keys below this purpose protect the state and the signatures of each Moxel.
  return purpose !== MOXEL_ENTROPY_PURPOSE && isCoinTypeAllowed(coinType);
}

/** Whether the second path is equal to the first or below it. */
export function isWithinPath(granted: DerivationPath, { path, curve }: DerivationPath): boolean {
  return granted.curve === curve && granted.path.every((step, depth) => step === path[depth]);
}
