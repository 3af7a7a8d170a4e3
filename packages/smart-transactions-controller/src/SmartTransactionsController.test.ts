import { Messenger } from '@nembra/controller-host';
import { expect, it, vi } from 'vitest';
import { SmartTransactionsController, type SmartTransactionsControllerOptions } from './SmartTransactionsController';

const minedHash = `0x${'1'.repeat(64)}`;

it.each([
  { isErased: true, stored: undefined },
  { isErased: false, stored: minedHash },
])('stores the end of a payment, unless the wallet was erased before the answer: $isErased', async (given) => {
  const payment = { uuid: 'a', chainId: '0x1', status: 'pending', creationTime: Date.now(), transactionIds: ['b'] };
  const fetch = vi.fn(async () => {
    if (given.isErased) controller.clearState();
    return Response.json({ a: { status: 'success', minedHash } });
  });
  const controller: SmartTransactionsController = new SmartTransactionsController({
    messenger: new Messenger({ namespace: 'SmartTransactionsController' }),
    state: { smartTransactionsState: { smartTransactions: { '0x1': [payment] }, livenessByChainId: {} } },
    url: 'https://relay.example',
    fetch,
    supportedChainIds: ['0x1'],
    getKestlyticsProps: async () => ({}),
    trackKestlyticsEvent: () => undefined,
  } as unknown as SmartTransactionsControllerOptions);
  controller.setStatusRefreshInterval(0);
  await vi.waitFor(() => expect(fetch).toHaveBeenCalled());
  // The answer is read a moment after the request.
  await new Promise((resolve) => setTimeout(resolve, 50));
  const readKept = () => controller.state.smartTransactionsState.smartTransactions['0x1']?.[0];
  await vi.waitFor(() => expect(readKept()?.statusMetadata.minedHash).toBe(given.stored));
  controller.destroy();
});
