import { accountOf, startLocalWorld } from 'local-world';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import { doENSReverseLookup } from './index';

let world: Awaited<ReturnType<typeof startLocalWorld>>;

beforeAll(async () => {
  world = await startLocalWorld({});
  const provider = {
    async request(request: object) {
      const body = JSON.stringify({ jsonrpc: '2.0', id: 1, ...request });
      const headers = { 'Content-Type': 'application/json' };
      const answer = await fetch(`${world.url}/chains/1`, { method: 'POST', headers, body });
      return ((await answer.json()) as { result: string }).result;
    },
  };
  const NetworkController = {
    findNetworkClientIdByChainId: () => 'mainnet',
    getNetworkClientById: () => ({ provider }),
  };
  vi.spyOn(EngineHolder, 'context', 'get').mockReturnValue({ NetworkController } as never);
});
afterAll(() => world.stop());

it.each([
  { owner: 'lighthouse.eth', chainId: '0x1', name: 'lighthouse.eth' },
  { owner: 'impostor', chainId: '0x1', name: undefined },
  { owner: 'nobody', chainId: '0x1', name: undefined },
  { owner: 'lighthouse.eth', chainId: '0x89', name: undefined },
])('calls the address of $owner $name on $chainId', async ({ owner, chainId, name }) => {
  expect(await doENSReverseLookup(accountOf(owner).address, chainId)).toBe(name);
});
