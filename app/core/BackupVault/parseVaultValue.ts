import { encryptorFactory } from '~/core/Encryptor';

/** The primary recovery phrase in a vault text, if the password opens it. Never fails. */
export async function parseVaultValue(password: string, vault: string): Promise<string | undefined> {
  try {
    const keyrings = (await encryptorFactory().decrypt(password, vault)) as { data?: { mnemonic?: string } }[];
    return keyrings[0]?.data?.mnemonic;
  } catch {
    return undefined;
  }
}
