/*
 * Opens a connection through the relay and returns its link before the wallet has answered; the
 * accounts and the request function follow in a promise, once the offer has come and the code is
 * accepted.
 */
import { createConnectLink } from '../createConnectLink';
import { DappClient } from '../DappClient';
import { RemoteProvider } from '../RemoteProvider';
import type { PlayChannel } from './types';

/** A dapp with the second version of the protocol. The wallet shows a code, which the user enters here. */
export const playConnect: PlayChannel = async ({ worldUrl, ask }) => {
  const relayUrl = `${worldUrl.replace(/^http/, 'ws')}/connect-relay/connection/websocket`;
  // Without a way to ask, the trusted mode is requested and `accept` below gets undefined instead
  // of a code.
  const client = await DappClient.create({ relayUrl, mode: ask ? 'untrusted' : 'trusted' });
  const provider = new RemoteProvider(client);
  const dapp = { name: 'Harbor Market', url: 'https://harbor.example' };

  async function connect() {
    await client.offered;
    if (!(await client.accept(await ask?.('The code that the wallet shows: '))))
      throw new Error('That was another code');
    return {
      accounts: await provider.request<string[]>({ method: 'eth_requestAccounts' }),
      request: provider.request.bind(provider),
      disconnect: () => client.end(),
    };
  }
  return { link: createConnectLink(client.request, { dapp }), connected: connect(), stop: () => client.close() };
};
