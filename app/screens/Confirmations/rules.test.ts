import { inflateRawSync } from 'node:zlib';
import { ApprovalType } from '@nembra/primitives';
import { TransactionType } from '@nembra/transaction-controller';
import { type Abi, encodeFunctionData, parseAbi } from 'viem';
import { expect, it } from 'vitest';
import { OWN_SCREEN_BY_TRANSACTION_TYPE } from '~/constants/confirmations';
import { stakingVaults } from '~/constants/earn';
import { findHiddenLoss } from './alerts/findHiddenLoss';
import { getVisibleConfirmationAlerts } from './alerts/getVisibleConfirmationAlerts';
import { getReportUrl } from './alerts/security/getReportUrl';
import { getBlockaidBannerDescription } from './alerts/security/texts';
import { AlertKeys } from './alerts/types';
import { validateSpendingCap } from './approvals/validateSpendingCap';
import { calculateFee } from './fees/calculateFee';
import { readCustomFee } from './fees/editor/readCustomFee';
import { getMissingFeeTokenUnits } from './fees/getMissingFeeTokenUnits';
import { toHumanEstimatedTimeRange } from './fees/time';
import { readTransfer } from './request/readTransfer';
import { shouldNavigateConfirmationModal } from './routing/shouldNavigateConfirmationModal';
import { toVisibleText } from './signatures/toVisibleText';
import { isJustTheTransfer, toBalanceChanges } from './simulation/balanceChanges';

const [ME, YOU, TOKEN] = ['11', '22', '33'].map((byte) => `0x${byte.repeat(20)}` as const) as [
  `0x${string}`,
  `0x${string}`,
  `0x${string}`,
];
const word = (value: string | number) => BigInt(value).toString(16).padStart(64, '0');

it('has a screen for every type of transaction', () => {
  const elsewhere = Object.values(TransactionType).filter(
    (type) => !shouldNavigateConfirmationModal(ApprovalType.Transaction, { type }),
  );
  expect(elsewhere.sort()).toEqual(['swap', 'swapAndSend', 'swapApproval']);
  expect(Object.keys(OWN_SCREEN_BY_TRANSACTION_TYPE).sort()).toEqual(elsewhere);
});

it.each([
  [ApprovalType.PersonalSign, true, true],
  [ApprovalType.TransactionBatch, true, false],
  [ApprovalType.TransactionBatch, false, true],
  [ApprovalType.Transaction, false, false],
  [ApprovalType.WatchAsset, false, false],
])('for %s without a record and a full screen being %s, opens the modal: %s', (type, isFullScreen, opens) => {
  expect(shouldNavigateConfirmationModal(type, undefined, isFullScreen)).toBe(opens);
});

it.each([
  [15_000, 59_999, '15 - 59.9 sec'],
  [30_000, 60_000, '0.5 - 1 min'],
  [58_999, 120_000, '0.9 - 2 min'],
  [59_000, 120_000, '1 - 2 min'],
  [100_000, 200_000, '1.6 - 3.3 min'],
  [0, 1_000, undefined],
])('writes a wait of %s to %s ms as %s', (min, max, text) => {
  expect(toHumanEstimatedTimeRange(min, max)).toBe(text);
});

it.each([
  { name: 'base fee and tip', input: { baseFeeWei: 10n }, estimated: 1200n, max: 3000n },
  { name: 'no more than the maximum', input: { baseFeeWei: 50n }, estimated: 3000n, max: 3000n },
  { name: 'the maximum without a base fee', input: {}, estimated: 3000n, max: 3000n },
  {
    name: 'the gas that is used, and the layer below',
    input: { baseFeeWei: 10n, expectedGas: '0x32', layer1GasFee: '0x7' },
    estimated: 607n,
    max: 3007n,
  },
] as const)('a fee is $name', ({ input, estimated, max }) => {
  const fee = calculateFee({ gas: '0x64', maxFeePerGas: '0x1e', maxPriorityFeePerGas: '0x2', ...input });
  expect(fee).toEqual({ estimatedFeeWei: estimated, maxFeeWei: max });
});

it.each([
  ['gasPrice', '0.000000001', '0x1'],
  ['gasPrice', '.5', '0x1dcd6500'],
  ['gasPrice', '2.', '0x77359400'],
  ['gasPrice', '1,125', '0x430e2340'],
  ['gasPrice', '1.000,5', undefined],
  ['gasPrice', '0.0000000001', undefined],
  ['gasPrice', '0', undefined],
  ['gasPrice', '1e3', undefined],
  ['maxPriorityFeePerGas', '0', '0x0'],
  ['gas', '20999', undefined],
  ['gas', '21,000', undefined],
] as const)('%s typed as "%s" is %s', (field, typed, value) => {
  const { values, errors } = readCustomFee({ [field]: typed });
  expect([values[field], field in errors]).toEqual([value, value === undefined]);
});

it.each([
  { data: `0x23b872dd${word(ME)}${word(YOU)}${word(5)}`, read: { recipient: YOU, amount: 5n } },
  // The sender collects what another account has allowed them to take, and pays nothing.
  { data: `0x23b872dd${word(YOU)}${word(ME)}${word(5)}`, read: undefined },
  { data: `0x42842e0e${word(ME)}${word(YOU)}${word(0)}`, read: { recipient: YOU, amount: 1n, tokenId: 0n } },
  {
    data: `0xf242432a${word(ME)}${word(YOU)}${word(9)}${word(4)}${word(160)}${word(0)}`,
    read: { amount: 4n, tokenId: 9n },
  },
  { data: `0x095ea7b3${word(YOU)}${word(5)}`, read: undefined },
  { data: '0xa9059cbb00', read: undefined },
] as const)('reads a transfer from its data, whatever its type claims: $read', ({ data, read }) => {
  const transfer = readTransfer({ type: TransactionType.tokenMethodTransfer, txParams: { from: ME, to: TOKEN, data } });
  expect(transfer).toEqual(read && expect.objectContaining(read));
});

it.each([
  ['   ', 18, 'Enter a limit'],
  ['5.', 18, 'Enter a number'],
  ['1e3', 18, 'Enter a number'],
  ['0,00', 18, 'more than 0'],
  ['1.234', 2, 'so many decimals'],
  ['0,5', 18, false],
  ['12', 0, false],
] as const)('the limit "%s" with %s decimals: %s', (typed, decimals, error) => {
  expect(validateSpendingCap(typed, decimals, 'approve')).toEqual(error && expect.stringContaining(error));
});

it('does not read a call as a plain payment, whatever its declared type', () => {
  expect(readTransfer({ type: 'simpleSend', txParams: { from: ME, to: YOU, data: '0xe9ae5c53' } })).toBeUndefined();
});

it.each([
  ['enterExitQueue(uint256, address)', [5n, YOU], { kind: 'stake', owner: YOU }],
  ['enterExitQueue(uint256, address)', [5n, ME], undefined],
  ['deposit(address, address)', [YOU, ME], { kind: 'stake', owner: YOU }],
  ['mintOsToken(address, uint256, address)', [YOU, 5n, ME], { kind: 'stake', owner: YOU }],
  ['approveHash(bytes32)', [`0x${word(7)}`], { kind: 'smartWallet' }],
  ['setPreSignature(bytes, bool)', ['0x12', true], { kind: 'order' }],
  ['setPreSignature(bytes, bool)', ['0x12', false], undefined],
] as const)('knows what %s gives away, though no balance changes: %#', (signature, args, loss) => {
  const abi: Abi = parseAbi([`function ${signature}` as string]);
  const call = { to: stakingVaults['0x1'], data: encodeFunctionData({ abi, args }) };
  expect(findHiddenLoss(call, { chainId: '0x1', ownAddresses: [ME] })).toEqual(loss);
});

it.each([
  { spends: 'all', type: 'perpsDeposit', difference: '0x9', isDecrease: true, missing: 2n },
  { spends: 'less', type: 'lendingDeposit', difference: '0x7', isDecrease: true, missing: 0n },
  { spends: 'nothing', type: 'lendingWithdraw', difference: '0x9', isDecrease: false, missing: 0n },
] as const)('misses $missing units for the fee after a $type that spends $spends of the token', (change) => {
  const tokenBalanceChanges = [{ ...change, address: TOKEN }];
  const transaction = { type: change.type, txParams: { from: ME, to: YOU }, simulationData: { tokenBalanceChanges } };
  const fee = { tokenAddress: TOKEN, amount: '0x2', balance: '0x9' };
  expect(getMissingFeeTokenUnits(transaction as never, fee as never)).toBe(change.missing);
});

it('notices a token that takes more than its transfer data say', () => {
  const leaves = { previousBalance: '0x9', newBalance: '0x4', difference: '0x5', isDecrease: true } as const;
  const tokenBalanceChanges = [{ ...leaves, address: TOKEN, standard: 'erc20' as const }];
  const transfer = { recipient: YOU, tokenAddress: TOKEN, amount: 5n };
  const changes = toBalanceChanges({ tokenBalanceChanges });
  expect(isJustTheTransfer(changes, transfer)).toBe(true);
  expect(isJustTheTransfer(changes, { ...transfer, amount: 4n })).toBe(false);
  const withCoins = toBalanceChanges({ tokenBalanceChanges, nativeBalanceChange: leaves });
  expect(withCoins.map(({ asset }) => asset.type)).toEqual(['NATIVE', 'ERC20']);
  expect(isJustTheTransfer(withCoins, transfer)).toBe(false);
  const taken = { address: TOKEN, standard: 'erc20', amount: '0x5', owner: TOKEN, recipient: YOU } as const;
  const ofAnother = toBalanceChanges({ tokenBalanceChanges: [], takenTokens: [taken] });
  expect(isJustTheTransfer(ofAnother, transfer)).toBe(false);
});

it("makes characters visible with which a site's text could deceive", () => {
  expect(toVisibleText('Pay \u202e01\r\n\n\n\n\nto me')).toBe('Pay \\u202e01\n\nto me');
  expect(toVisibleText('a\u3164b\u{e0041} 👩\u200d💻')).toBe('a\\u3164b\\ue0041 👩\u200d💻');
});

it('hides only the alerts about trust', () => {
  const alerts = [AlertKeys.Blockaid, AlertKeys.GasEstimateFailed, `${AlertKeys.AddressTrustSignalWarning}_${YOU}`].map(
    (key) => ({ key }),
  );
  expect(getVisibleConfirmationAlerts(alerts, true)).toEqual([{ key: AlertKeys.GasEstimateFailed }]);
  expect(getVisibleConfirmationAlerts(alerts, false)).toBe(alerts);
});

it('has a text for an unknown reason', () => {
  expect(getBlockaidBannerDescription('constructor', '5 ETH')).toBe(getBlockaidBannerDescription('other'));
});

it('packs the checked request into the link for reporting a verdict', () => {
  const verdict = { result_type: 'Malicious', reason: 'other', features: ['a'], block: 7 };
  const req = { origin: 'wc::https://harbor.example', method: 'personal_sign', params: ['0x01'] };
  expect(getReportUrl(verdict, 'Ethereum')).toBeUndefined();
  const packed = new URL(getReportUrl({ ...verdict, req, chainId: '0x1' }, 'Ethereum')!).searchParams.get('data')!;
  expect(JSON.parse(inflateRawSync(Buffer.from(packed, 'base64url')).toString())).toMatchObject({
    domain: 'https://harbor.example',
    jsonRpcParams: '["0x01"]',
    chain: 'Ethereum',
    blockNumber: 7,
  });
});
