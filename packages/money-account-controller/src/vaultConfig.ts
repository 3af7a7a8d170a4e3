import { AddressSchema, type Hex, HexChainIdSchema, tryParseJson } from '@nembra/primitives';
import * as v from 'valibot';

/** Where the savings vault lies. Its contracts are given allowances, so only whole addresses will do. */
export const VaultConfigStruct = v.object({
  /** Tells what a share is worth. */
  accountantAddress: AddressSchema,
  /** The vault, which is also the token of its shares. */
  boringVault: AddressSchema,
  lensAddress: AddressSchema,
  /** Takes deposits and withdrawals. */
  tellerAddress: AddressSchema,
  chainId: HexChainIdSchema,
  /** kUSD on that chain. */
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

/** The flag's value, an object or its JSON text. Nothing when it is not set. */
export function parseVaultConfig(value: unknown): VaultConfig | undefined {
  if (value === undefined || value === null) return undefined;
  const parsed = v.safeParse(VaultConfigStruct, typeof value === 'string' ? tryParseJson(value) : value);
  if (parsed.success) return parsed.output as VaultConfig;
  const [issue] = parsed.issues;
  throw new VaultConfigValidationError(`The vault configuration is malformed: ${v.getDotPath(issue) ?? issue.message}`);
}
