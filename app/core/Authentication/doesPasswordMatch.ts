import { EngineHolder } from '~/core/Engine/holder';

/** Checks a typed password against the vault, since most wallets have no stored password. Never fails. */
export async function doesPasswordMatch(input: string): Promise<{ valid: boolean; message: string }> {
  try {
    await EngineHolder.context.KeyringController.verifyPassword(input);
    return { valid: true, message: 'The input matches the stored password' };
  } catch (error) {
    return { valid: false, message: String(error) };
  }
}
