/*
 * Gets Google's id token from an optional native module. Without the module, `choose` throws,
 * while `forget` resolves and does nothing.
 */
import { requireOptionalNativeModule } from 'expo';
import type { GoogleAccounts } from './types';

export type { GoogleAccounts } from './types';

type Native = {
  choose(clientId: string, nonce: string): Promise<string | null>;
  forget(): Promise<void>;
};

// The native module in `modules/google-accounts`.
const native = requireOptionalNativeModule<Native>('GoogleAccounts');

export const googleAccounts: GoogleAccounts = {
  async choose({ clientId, nonce }) {
    if (!native) throw new Error('This phone has no sheet of Google accounts');
    // The module's null becomes undefined, the value that `GoogleAccounts` uses for a closed
    // sheet.
    return (await native.choose(clientId, nonce)) ?? undefined;
  },
  forget: async () => native?.forget(),
};
