import { encryptorFactory } from '~/core/Encryptor';

/** Returns the primary recovery phrase in an encrypted vault if the password opens it. Never fails. */
export async function parseVaultValue(password: string, vault: string): Promise<string | undefined> {
  try {
    const keyrings = (await encryptorFactory().decrypt(password, vault)) as { data?: { mnemonic?: string } }[];
    return keyrings[0]?.data?.mnemonic;
  } catch {
    return undefined;
  }
}
