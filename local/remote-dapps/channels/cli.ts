/*
 * Asks for a login through the relay of the local world and returns the link at once, while the
 * login itself goes on as a promise that yields a text with the length of the token, not the
 * token.
 */
import { isObject } from '@nembra/primitives';
import { createConnectLink } from '../createConnectLink';
import { DappClient } from '../DappClient';
import type { PlayChannel, SimulatedLogin } from './types';

/** The command line, which only logs in and needs no accounts. */
export const playCli: PlayChannel<SimulatedLogin> = async ({ worldUrl, ask }) => {
  const relayUrl = `${worldUrl.replace(/^http/, 'ws')}/connect-relay/connection/websocket`;
  const client = await DappClient.create({ relayUrl, mode: 'untrusted' });
  const dapp = { name: 'Command line', url: '' };

  async function logIn(): Promise<string> {
    await client.offered;
    // Listens before the code is accepted, so a token that arrives right after is not missed.
    const token = new Promise<unknown>((resolve) => client.onMessage(resolve));
    if (!(await client.accept(await ask?.('The code that the wallet shows: '))))
      throw new Error('That was another code');
    // The first message settles the token promise, so a later one cannot change the outcome.
    const answer = await Promise.race([token, client.ended]);
    if (!isObject(answer) || answer.type !== 'auth-token') throw new Error('The login was refused');
    return `Logged in, with a token of ${String(answer.token).length} signs.`;
  }
  const link = createConnectLink(client.request, { dapp, connectionType: { name: 'agentic-cli' } });
  return { link, loggedIn: logIn(), stop: () => client.close() };
};
