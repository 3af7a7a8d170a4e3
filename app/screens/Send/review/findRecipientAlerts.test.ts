import type { Hex } from '@nembra/primitives';
import { expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import { findRecipientAlerts } from './findRecipientAlerts';

const VAULT: Hex = `0x${'7a'.repeat(20)}`;

it.each([
  { typed: 'the name', recipient: { name: 'vault.eth' }, keys: ['contract'] },
  { typed: 'the address', recipient: {}, keys: [] },
  { typed: "another registry's name", recipient: { name: 'vault.base', foundBy: 'Names' }, keys: [] },
])('for a contract that exists only on Ethereum, $typed gives $keys on Base', async ({ recipient, keys }) => {
  const NetworkController = {
    findNetworkClientIdByChainId: (chainId: Hex) => chainId,
    getNetworkClientById: (id: string) => ({
      blockTracker: { checkForLatestBlock: async () => '0x1' },
      provider: { request: async () => (id === '0x1' ? '0x6080' : '0x') },
    }),
  };
  vi.spyOn(EngineHolder, 'context', 'get').mockReturnValue({ NetworkController } as never);
  const alerts = await findRecipientAlerts({ address: VAULT, ...recipient }, '0x2105');
  expect(alerts.map(({ key }) => key)).toEqual(keys);
});
