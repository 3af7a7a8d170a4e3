import { MOXEL_ENTROPY_PURPOSE } from '@nembra/keyring-controller';
import { isObject } from '@nembra/primitives';

export const Curves = { Secp256k1: 'secp256k1', Ed25519: 'ed25519' } as const;
export type Curve = (typeof Curves)[keyof typeof Curves];

/** A path as a Moxel writes it: "m", then its steps, each with "'" where it is hardened. */
export type DerivationPath = { path: string[]; curve: Curve };

const MOST_STEPS = 10;
const STEP = /^(0|[1-9]\d{0,9})'?$/;
const FIRST_HARDENED = 2 ** 31;

/** Of the wallet's own accounts. */
const ETHEREUM_COIN_TYPE = 60;

export function isCoinTypeAllowed(coinType: unknown): coinType is number {
  const isIndex = Number.isInteger(coinType) && Number(coinType) >= 0 && Number(coinType) < FIRST_HARDENED;
  return isIndex && coinType !== ETHEREUM_COIN_TYPE;
}

/**
 * Whether a Moxel may ever hold a key of this path. Whoever has a node has all below it, so a path names at least a
 * purpose and a coin; both are hardened, or a key below would give away the one above.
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
      // This curve has no other steps.
      (step.endsWith("'") || (depth >= 2 && !isEd25519)),
  );
  if (!isWellFormed) return false;
  const [purpose, coinType] = steps.map((step) => Number.parseInt(step as string, 10));
  // Below that purpose lies what each Moxel's own state and signatures hang on.
  return purpose !== MOXEL_ENTROPY_PURPOSE && isCoinTypeAllowed(coinType);
}

/** Whether the second path is the first, or lies below it. */
export function isWithinPath(granted: DerivationPath, { path, curve }: DerivationPath): boolean {
  return granted.curve === curve && granted.path.every((step, depth) => step === path[depth]);
}
