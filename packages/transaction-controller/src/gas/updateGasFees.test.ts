import { expect, it } from 'vitest';
import { createRecord, playNeighbours, toWeiHex } from '../testSetUp';
import type { TransactionMeta, TransactionParams } from '../types';
import { DefaultGasFeeFlow } from './gasFeeFlows';
import { type SavedGasFees, updateGasFees } from './updateGasFees';

type Case = {
  name: string;
  eip1559?: boolean;
  request?: Partial<TransactionParams>;
  record?: Partial<Omit<TransactionMeta, 'txParams'>>;
  saved?: SavedGasFees;
  switchedOn?: boolean;
  isFlowDown?: boolean;
  fees: Partial<TransactionParams>;
  level: string;
};

const dapp = { origin: 'https://dapp.test' };
const pair = (max: number, priority: number) => ({
  maxFeePerGas: toWeiHex(max),
  maxPriorityFeePerGas: toWeiHex(priority),
});

it.each<Case>([
  { name: 'the medium estimate without any wish', fees: pair(30, 3), level: 'medium' },
  { name: "a dapp's pair as it is", record: dapp, request: pair(5, 6), fees: pair(5, 6), level: 'dappSuggested' },
  {
    name: "the medium estimate in place of a dapp's pair that is too low",
    record: dapp,
    request: pair(19, 1),
    switchedOn: true,
    fees: pair(30, 3),
    level: 'medium',
  },
  {
    name: "a dapp's one price for both",
    record: dapp,
    request: { gasPrice: toWeiHex(25) },
    fees: pair(25, 25),
    level: 'dappSuggested',
  },
  {
    name: 'no tip above a maximum that came alone',
    record: dapp,
    request: { maxFeePerGas: toWeiHex(2) },
    fees: pair(2, 2),
    level: 'dappSuggested',
  },
  {
    name: 'saved fees',
    saved: { maxBaseFee: '10', priorityFee: '2', level: 'custom' },
    fees: pair(10, 2),
    level: 'custom',
  },
  {
    name: 'the medium estimate in place of saved fees that are too low',
    saved: { maxBaseFee: '10', priorityFee: '2', level: 'custom' },
    switchedOn: true,
    fees: pair(30, 3),
    level: 'medium',
  },
  {
    name: 'the medium estimate in place of saved fees far above the high one',
    saved: { maxBaseFee: '99999', priorityFee: '99999', level: 'custom' },
    fees: pair(30, 3),
    level: 'medium',
  },
  {
    name: 'saved fees whose high maximum nobody has to pay',
    saved: { maxBaseFee: '99999', priorityFee: '2', level: 'custom' },
    fees: pair(99_999, 2),
    level: 'custom',
  },
  { name: 'the saved level', saved: { level: 'high' }, fees: pair(40, 4), level: 'high' },
  {
    name: "the node's price when there are no estimates",
    record: { isInternal: true },
    isFlowDown: true,
    fees: pair(7, 7),
    level: 'medium',
  },
  {
    name: "no more than the node's price as the tip of a maximum that came alone",
    record: dapp,
    request: { maxFeePerGas: toWeiHex(900) },
    isFlowDown: true,
    fees: pair(900, 7),
    level: 'dappSuggested',
  },
  {
    name: 'the given price on a network with one price',
    eip1559: false,
    record: dapp,
    request: { gasPrice: toWeiHex(9) },
    fees: { gasPrice: toWeiHex(9) },
    level: 'dappSuggested',
  },
  {
    name: 'the estimate in place of a saved price far above it on a network with one price',
    eip1559: false,
    saved: { gasPrice: '5000', level: 'custom' },
    fees: { gasPrice: toWeiHex(30) },
    level: 'medium',
  },
  {
    name: 'the estimate on a network with one price',
    eip1559: false,
    fees: { gasPrice: toWeiHex(30) },
    level: 'medium',
  },
])('takes $name', async ({ eip1559 = true, request, record, saved, switchedOn, isFlowDown, fees, level }) => {
  const perChain = { '0x1': switchedOn ?? false };
  const { messenger } = playNeighbours({
    answers: { eth_gasPrice: toWeiHex(7) },
    flags: { transactions: { replaceUnderpricedDappGasFees: perChain, replaceUnderpricedSavedGasFees: perChain } },
    ...(isFlowDown && { gasFeeData: new Error('down') }),
  });
  const txMeta = createRecord({ ...record, txParams: request });
  await updateGasFees({
    eip1559,
    gasFeeFlows: [new DefaultGasFeeFlow()],
    getGasFeeEstimates: (network) => messenger.call('GasFeeController:fetchGasFeeEstimates', network),
    getSavedGasFees: () => saved,
    messenger,
    txMeta,
  });
  const { gasPrice, maxFeePerGas, maxPriorityFeePerGas } = txMeta.txParams;
  expect({ gasPrice, maxFeePerGas, maxPriorityFeePerGas }).toEqual({
    gasPrice: undefined,
    maxFeePerGas: undefined,
    maxPriorityFeePerGas: undefined,
    ...fees,
  });
  expect(txMeta).toMatchObject({ userFeeLevel: level, defaultGasEstimates: { ...fees, estimateType: level } });
});
