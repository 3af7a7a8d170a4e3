import { AddressSchema, type Hex, HexChainIdSchema, tryParseJson } from '@nembra/primitives';
import * as v from 'valibot';

/** The contracts of the savings vault. They get allowances, so every address must be complete. */
export const VaultConfigStruct = v.object({
  /** The contract that knows the value of a share. */
  accountantAddress: AddressSchema,
  /** The vault's contract, which is also the token of its shares. */
  boringVault: AddressSchema,
  lensAddress: AddressSchema,
  /** The contract for deposits and withdrawals. */
  tellerAddress: AddressSchema,
  chainId: HexChainIdSchema,
  /** The address of kUSD on that chain. */
  underlyingToken: v.optional(AddressSchema),
});
export type VaultConfig = {
  accountantAddress: Hex;
  boringVault: Hex;
  lensAddress: Hex;
  tellerAddress: Hex;
  chainId: Hex;
  underlyingToken?: Hex;
};

export const VAULT_CONFIG_FEATURE_FLAG_KEY = 'moneyAccountVaultConfig';

export class VaultConfigValidationError extends Error {
  override readonly name = 'VaultConfigValidationError';
}

/** Parses the flag's value, an object or its JSON string. Undefined when it is not set. */
export function parseVaultConfig(value: unknown): VaultConfig | undefined {
  if (value === undefined || value === null) return undefined;
  const parsed = v.safeParse(VaultConfigStruct, typeof value === 'string' ? tryParseJson(value) : value);
  if (parsed.success) return parsed.output as VaultConfig;
  const [issue] = parsed.issues;
  throw new VaultConfigValidationError(`The vault configuration is malformed: ${v.getDotPath(issue) ?? issue.message}`);
}
