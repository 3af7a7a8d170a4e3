import type { Hex } from '@nembra/primitives';
import { expect, it } from 'vitest';
import { createRecord, playNeighbours, RECIPIENT, SENDER } from '../testSetUp';
import type { TransactionParams } from '../types';
import { estimateGasUpgradeWithDataToSelf } from './estimateGas';
import { addGasBuffer, updateGas } from './updateGas';

const hex = (value: number): Hex => `0x${value.toString(16)}`;

it.each([
  { name: 'padded', estimate: 100_000, multiplier: 1.5, result: 150_000 },
  { name: 'padded by hundredths that have no exact form', estimate: 100_000, multiplier: 1.15, result: 115_000 },
  { name: 'kept below most of a block', estimate: 800_000, multiplier: 1.5, result: 900_000 },
  { name: 'left alone when it is already above that', estimate: 950_000, multiplier: 1.5, result: 950_000 },
])('an estimate is $name', ({ estimate, multiplier, result }) => {
  expect(addGasBuffer(hex(estimate), hex(1_000_000), multiplier)).toBe(hex(result));
});

it.each<{
  name: string;
  params?: Partial<TransactionParams>;
  chainId?: Hex;
  clientType?: 'custom';
  code?: Hex;
  estimate?: number;
  fails?: boolean;
  gas: number;
  noBuffer?: number;
}>([
  { name: 'the wish of the request', params: { gas: '0x0' }, gas: 0 },
  { name: 'the fixed cost of a plain payment', gas: 21_000 },
  { name: 'an estimate for a payment to a contract', code: '0x60', gas: 60_000, noBuffer: 40_000 },
  { name: 'an estimate for a payment with empty data', params: { data: '0x' }, gas: 60_000, noBuffer: 40_000 },
  { name: 'an estimate on a network that the user added', clientType: 'custom', gas: 60_000, noBuffer: 40_000 },
  { name: 'the fixed cost there, when that is the estimate', clientType: 'custom', estimate: 21_000, gas: 21_000 },
  { name: 'an estimate on a network that counts layer 1 in gas', chainId: '0xa4b1', gas: 60_000, noBuffer: 40_000 },
  { name: 'a third of a block when the node cannot tell', code: '0x60', fails: true, gas: 10_000_000 },
])(
  'takes $name',
  async ({ params, chainId = '0x1', clientType, code = '0x', estimate = 40_000, fails, gas, noBuffer = gas }) => {
    const { messenger } = playNeighbours({
      clientType,
      answers: {
        eth_getCode: code,
        eth_getBlockByNumber: { gasLimit: hex(30_000_000), number: '0x1' },
        eth_estimateGas: fails ? Object.assign(new Error('execution reverted: no'), { code: 3 }) : hex(estimate),
      },
    });
    const txMeta = createRecord({ chainId, txParams: params });
    await updateGas({
      getSimulationConfig: () => undefined,
      isCustomNetwork: clientType === 'custom',
      isSimulationEnabled: false,
      messenger,
      txMeta,
    });
    expect(txMeta).toMatchObject({ txParams: { gas: hex(gas) }, gasLimitNoBuffer: hex(noBuffer) });
    expect(txMeta.originalGasEstimate).toBe(params?.gas ? undefined : hex(gas));
    expect([txMeta.simulationFails?.reason, txMeta.revert?.gas]).toEqual(
      fails ? ['execution reverted: no', { message: 'execution reverted: no' }] : [undefined, undefined],
    );
  },
);

it("adds the gas of an upgrade and of the new code's calls, with one base cost", async () => {
  const { messenger, requests } = playNeighbours({
    answers: { eth_estimateGas: ([, block]: unknown[]) => (block ? hex(90_000) : hex(46_000)) },
  });
  const address = RECIPIENT;
  const gas = await estimateGasUpgradeWithDataToSelf({
    messenger,
    networkClientId: 'mainnet',
    chainId: '0x1',
    getSimulationConfig: () => undefined,
    transaction: { from: SENDER, to: SENDER, data: '0x1234', type: '0x4', authorizationList: [{ address }] },
  });
  expect(gas).toBe(hex(46_000 + 90_000 - 21_000));
  expect(requests[1]?.params).toEqual([
    { from: SENDER, to: SENDER, data: '0x1234' },
    'latest',
    { [SENDER]: { code: `0xef0100${address.slice(2)}` } },
  ]);
});
