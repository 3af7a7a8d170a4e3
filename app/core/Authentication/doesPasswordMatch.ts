import { EngineHolder } from '~/core/Engine/holder';
import { SecureCredentialStore } from '~/core/SecureCredentialStore';

/** Compares a typed password with the stored one, once that has proved to open the vault. Never fails. */
export async function doesPasswordMatch(input: string): Promise<{ valid: boolean; message: string }> {
  try {
    const stored = await SecureCredentialStore.getGenericPassword();
    if (!stored) return { valid: false, message: 'no password stored' };
    await EngineHolder.context.KeyringController.exportSeedPhrase({ password: stored.password });
    return input === stored.password
      ? { valid: true, message: 'The input matches the stored password' }
      : { valid: false, message: 'The input does not match the stored password' };
  } catch (error) {
    return { valid: false, message: String(error) };
  }
}
