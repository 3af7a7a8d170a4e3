/*
 * Tests the controller through its public method, with a simulated network controller, node and
 * gas API. Each test calls setUp with the API's response and, where needed, other node answers,
 * then compares the returned estimates and sometimes the state or the number of requests. The
 * selected network and the requested one are both chain 0x38, so results also appear in the
 * top-level state. Expected fees follow from the node's default answers, a gas price of 2 gwei and
 * a next base fee of 1 gwei.
 */
import { Messenger } from '@nembra/controller-host';
import type { NetworkClient, NetworkState } from '@nembra/network-controller';
import type { Hex, NetworkConfiguration } from '@nembra/primitives';
import { stopClock, TestRootMessenger } from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import { GasFeeController, type GasFeeControllerMessenger } from './index';

/**
 * Time moves only through `clock.advance`, which lets the last test step past the period in which
 * requests are shared.
 */
const clock = stopClock();

/**
 * Takes the action union out of the messenger type, so the root messenger accepts exactly what the
 * controller may call.
 */
type MessengerActions = GasFeeControllerMessenger extends Messenger<string, infer Actions, infer _> ? Actions : never;
type MessengerEvents = GasFeeControllerMessenger extends Messenger<string, infer _, infer Events> ? Events : never;

/**
 * 0x77359400 is 2 gwei and 0x3b9aca00 is 1 gwei. The last base fee counts, so 1 gwei. The tips for
 * low, medium and high are 1 wei, 2 wei and 1 gwei; the first two lie below the lowest tip and are
 * raised to 0.001 gwei.
 */
const NODE_ANSWERS: Record<string, unknown> = {
  eth_gasPrice: '0x77359400',
  eth_feeHistory: { baseFeePerGas: ['0x0', '0x3b9aca00'], reward: [['0x1', '0x2', '0x3b9aca00']] },
};
/**
 * A maximum of 3 gwei stays within five times the node's gas price, 2 × 5 = 10, so these levels
 * are accepted.
 */
const level = { suggestedMaxFeePerGas: '3', suggestedMaxPriorityFeePerGas: '1' };
const suggestedGasFees = { low: level, medium: level, high: level, estimatedBaseFee: '2' };
const gasPrices = { low: '1', medium: '2', high: '3' };

type Surroundings = { isEIP1559: boolean; respond: (url: string) => Response; nodeAnswers?: object };

function setUp({ isEIP1559, respond, nodeAnswers }: Surroundings) {
  const root = new TestRootMessenger<MessengerActions, MessengerEvents>();
  // Entries of `nodeAnswers` replace the defaults by method name. A promise as an entry delays the
  // answer, since the async function waits for it.
  const request = vi.fn(async ({ method }: { method: string }) => ({ ...NODE_ANSWERS, ...nodeAnswers })[method]);
  root.answer({
    'NetworkController:getEIP1559Compatibility': async () => isEIP1559,
    'NetworkController:getNetworkClientById': () =>
      ({ configuration: { chainId: '0x38' as Hex }, provider: { request } }) as unknown as NetworkClient,
    'NetworkController:getNetworkConfigurationByNetworkClientId': () =>
      ({ chainId: '0x38' }) as unknown as NetworkConfiguration,
    'NetworkController:getState': () => ({ selectedNetworkClientId: 'bsc' }) as NetworkState,
  });
  const messenger: GasFeeControllerMessenger = new Messenger({ namespace: 'GasFeeController', parent: root });
  // The controller's messenger can reach these actions and events only after the root has
  // delegated them, so this comes before the controller is created.
  root.delegate({
    messenger,
    actions: [
      'NetworkController:getEIP1559Compatibility',
      'NetworkController:getNetworkClientById',
      'NetworkController:getNetworkConfigurationByNetworkClientId',
      'NetworkController:getState',
    ],
    events: ['NetworkController:networkDidChange'],
  });
  const fetchFunction = vi.fn(async (url: string) => respond(url));
  const controller = new GasFeeController({
    messenger,
    clientId: 'test',
    EIP1559APIEndpoint: 'https://gas.test/networks/<chain_id>/suggestedGasFees',
    legacyAPIEndpoint: 'https://gas.test/networks/<chain_id>/gasPrices',
    // Together with the matching selected network, this lets the legacy tests reach the gas API.
    getCurrentNetworkLegacyGasAPICompatibility: () => true,
    fetchFunction,
  });
  return { controller, fetchFunction };
}

// The medium level from the node is 1 × 150 / 100 + 0.001 = 1.501 gwei. The faults are spread over
// the valid body, so each case fails for one reason: 100000 is above every node limit, a tip of 4
// exceeds its maximum of 3, and the waits leave the range from 0 to a day.
it.each([
  { name: 'the levels of the gas API', isEIP1559: true, body: suggestedGasFees, type: 'fee-market', medium: level },
  {
    name: 'the latest blocks when the API answers nonsense',
    isEIP1559: true,
    body: { low: 1 },
    type: 'fee-market',
    medium: { suggestedMaxFeePerGas: '1.501', suggestedMaxPriorityFeePerGas: '0.001' },
  },
  ...Object.entries({
    'far more than the node': { high: { ...level, suggestedMaxFeePerGas: '100000' } },
    'a base fee far above the node’s': { estimatedBaseFee: '100000' },
    'a tip above its maximum': { medium: { ...level, suggestedMaxPriorityFeePerGas: '4' } },
    'a wait of ages': { low: { ...level, maxWaitTimeEstimate: 1e300 } },
    'a negative wait': { low: { ...level, maxWaitTimeEstimate: -1 } },
  }).map(([answer, fault]) => ({
    name: `the latest blocks when the API answers ${answer}`,
    isEIP1559: true,
    body: { ...suggestedGasFees, ...fault },
    type: 'fee-market',
    medium: { suggestedMaxFeePerGas: '1.501' },
  })),
  { name: 'the prices of the gas API', isEIP1559: false, body: gasPrices, type: 'legacy', medium: '2' },
])('estimates $name', async ({ isEIP1559, body, type, medium }) => {
  const { controller } = setUp({ isEIP1559, respond: () => Response.json(body) });
  const data = await controller.fetchGasFeeEstimates({ networkClientId: 'bsc' });
  expect(data).toMatchObject({ gasEstimateType: type, gasFeeEstimates: { medium } });
  // The top-level fields equal the entry of 0x38 because that is also the selected chain.
  expect(controller.state).toEqual({ ...data, gasFeeEstimatesByChainId: { '0x38': data } });
});

it('offers the node’s suggested tip when the latest blocks are empty', async () => {
  // With no tips and a base fee of 0, the tip becomes the gas price minus the base fee, 2 − 0 = 2
  // gwei. The maximum is then 0 + 2 = 2.
  const nodeAnswers = { eth_feeHistory: { baseFeePerGas: ['0x0'], reward: [['0x0', '0x0', '0x0']] } };
  const { controller } = setUp({ isEIP1559: true, respond: () => Response.json({}), nodeAnswers });
  expect(await controller.fetchGasFeeEstimates({ networkClientId: 'bsc' })).toMatchObject({
    gasFeeEstimates: { medium: { suggestedMaxFeePerGas: '2', suggestedMaxPriorityFeePerGas: '2' } },
  });
});

it('does not wait for the fee history when the node’s gas price confirms the API', async () => {
  // This promise never settles, so the test would time out if the comparison waited for every node
  // answer.
  const nodeAnswers = { eth_feeHistory: new Promise(() => {}) };
  const { controller } = setUp({ isEIP1559: true, respond: () => Response.json(suggestedGasFees), nodeAnswers });
  const { gasFeeEstimates } = await controller.fetchGasFeeEstimates({ networkClientId: 'bsc' });
  expect(gasFeeEstimates).toEqual(suggestedGasFees);
});

it('uses the node’s gas price when other prices are far above it', async () => {
  // The limit is 2 × 5 = 10 gwei. One price of 100000 discards the whole answer, including its
  // acceptable low and high.
  const { controller } = setUp({ isEIP1559: false, respond: () => Response.json({ ...gasPrices, medium: '100000' }) });
  const { gasFeeEstimates } = await controller.fetchGasFeeEstimates({ networkClientId: 'bsc' });
  expect(gasFeeEstimates).toEqual({ gasPrice: '2' });
});

it('falls back to the node’s gas price, and requests again only after a while', async () => {
  const { controller, fetchFunction } = setUp({ isEIP1559: false, respond: () => new Response('', { status: 500 }) });
  const ask = () => controller.fetchGasFeeEstimates({ networkClientId: 'bsc' });
  // Both calls start before either finishes, so they must share one request; the next check finds
  // a single URL, with 0x38 written as 56.
  const [first] = await Promise.all([ask(), ask()]);
  expect(first).toEqual({ gasEstimateType: 'eth_gasPrice', gasFeeEstimates: { gasPrice: '2' } });
  expect(fetchFunction.mock.calls.map(([url]) => url)).toEqual(['https://gas.test/networks/56/gasPrices']);
  // Five seconds is longer than the four for which a request is shared.
  await clock.advance(5_000);
  await ask();
  expect(fetchFunction).toHaveBeenCalledTimes(2);
});
