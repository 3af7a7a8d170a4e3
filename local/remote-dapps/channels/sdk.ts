/*
 * Puts a new channel and the client's public key into a link, and returns it while the connection
 * waits for the wallet's acceptance, after which the dapp requests accounts.
 */
import { DappClient } from '../DappClient';
import { RemoteProvider } from '../RemoteProvider';
import type { PlayChannel } from './types';

/** A dapp with the first version of the protocol. */
export const playSdk: PlayChannel = async ({ worldUrl }) => {
  const relayUrl = `${worldUrl.replace(/^http/, 'ws')}/sdk-relay/connection/websocket`;
  // The client and the link must carry the same id, or the two sides would use different channels.
  const channelId = crypto.randomUUID();
  const client = await DappClient.create({ relayUrl, id: channelId, mailbox: 'sdk' });
  const provider = new RemoteProvider(client);
  const dapp = { title: 'Harbor Market', url: 'https://harbor.example', platform: 'node', dappId: 'harbor' };
  // Also escapes the +, / and = that base64 may contain.
  const query = new URLSearchParams({
    channelId,
    pubkey: client.request.publicKeyB64,
    originatorInfo: Buffer.from(JSON.stringify(dapp)).toString('base64'),
  });

  async function connect() {
    await client.accept();
    return {
      accounts: await provider.request<string[]>({ method: 'eth_requestAccounts' }),
      request: provider.request.bind(provider),
      disconnect: () => client.end(),
    };
  }
  return { link: `nembra://connect?${query}`, connected: connect(), stop: () => client.close() };
};
