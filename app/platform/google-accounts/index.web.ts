/*
 * Plays the account sheet from the simulated phone's settings: without an account `choose` throws,
 * and with one it posts the client, the nonce and the account's name to the auth server, whose
 * answer holds the id token.
 */
import { socialLoginSettings } from '~/platform/build-settings';
import { simulatedPhone } from '~/platform/simulated-phone';
import type { GoogleAccounts } from './types';

export type { GoogleAccounts } from './types';

export const googleAccounts: GoogleAccounts = {
  async choose({ clientId, nonce }) {
    const { googleAccount, owner } = simulatedPhone.settings;
    if (!googleAccount) throw new Error('This phone has no Google account');
    // Any value but 'accepts' counts as closing the sheet, and no request is sent.
    if (owner !== 'accepts') return undefined;
    // The local back ends sign the token in place of Google.
    const body = JSON.stringify({ client_id: clientId, nonce, name: googleAccount });
    const headers = { 'Content-Type': 'application/json' };
    const url = `${socialLoginSettings.authServerUrl}/phone-account`;
    const answer = await fetch(url, { method: 'POST', headers, body });
    return ((await answer.json()) as { id_token: string }).id_token;
  },
  forget: async () => undefined,
};
