import type { TransactionMeta } from '@nembra/transaction-controller';
import { encodeFunctionData, erc20Abi } from 'viem';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { tellerAbi } from '~/core/MoneyAccount';
import { reactQueryService } from '~/core/ReactQueryService';
import type { RootState } from '~/store/types';
import { MoneyAccountBalanceServiceQueryKeys, readWithdrawnPayment } from '~/util/money';
import { decodeTellerAmount } from './decodeTellerAmount';
import { shouldShowMoneyFirstTimeDepositAnimation } from './firstDeposit';

const KUSD = '0xacA92E438df0B2401fF60dA7E4337B687a2435DA';
const ACCOUNT = '0x00000000000000000000000000000000000000a1';
const deposit = encodeFunctionData({ abi: tellerAbi, functionName: 'deposit', args: [KUSD, 50_000_000n, 48_000_000n] });
const withdrawal = encodeFunctionData({
  abi: tellerAbi,
  functionName: 'withdraw',
  args: [KUSD, 48_000_000n, 49_000_000n, ACCOUNT],
});
const payment = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [ACCOUNT, 50_000_000n] });

it.each([
  ['moneyAccountDeposit', deposit, 50_000_000n],
  ['moneyAccountWithdraw', withdrawal, 48_000_000n],
  ['moneyAccountDeposit', undefined, undefined],
  ['simpleSend', deposit, undefined],
  ['moneyAccountDeposit', '0x12345678', undefined],
] as const)('a call of %s moves %#', (type, data, amount) => {
  const report = vi.spyOn(console, 'error').mockReturnValue();
  expect(decodeTellerAmount(type, data)).toBe(amount);
  report.mockRestore();
});

it('reads the amount of a withdrawal in kUSD, not in shares', () => {
  const nestedTransactions = [
    { type: 'moneyAccountWithdraw', data: withdrawal },
    { type: 'tokenMethodTransfer', data: payment },
  ];
  expect(readWithdrawnPayment({ nestedTransactions } as TransactionMeta)).toMatchObject({ units: 50_000_000n });
  expect(readWithdrawnPayment({ nestedTransactions: [] } as unknown as TransactionMeta)).toBeUndefined();
});

describe('the congratulation after the first deposit', () => {
  const move = (id: string, status = 'confirmed') =>
    ({ id, status, type: 'moneyAccountDeposit', txParams: { from: ACCOUNT } }) as unknown as TransactionMeta;
  const stateOf = (transactions: TransactionMeta[], isOn = true) =>
    ({
      settings: { basicFunctionalityEnabled: true },
      engine: {
        backgroundState: {
          KeyringController: {
            keyrings: [{ type: 'HD Key Tree', accounts: [], metadata: { id: 'phrase', name: '' } }],
          },
          MoneyAccountController: {
            moneyAccounts: { one: { address: ACCOUNT, options: { entropy: { id: 'phrase' } } } },
          },
          RemoteFeatureFlagController: {
            remoteFeatureFlags: {
              moneyFirstTimeDepositAnimationEnabled: { enabled: isOn, minimumVersion: '0.0.0' },
            },
          },
          TransactionController: { transactions },
        },
      },
    }) as unknown as RootState;
  const queryKey = [MoneyAccountBalanceServiceQueryKeys.FETCH_BALANCE_WITH_FALLBACK, ACCOUNT];
  beforeEach(() => reactQueryService.queryClient.clear());

  it.each([
    ['comes with the first', [move('1')], '0', true, true],
    ['comes where the balance was never read', [move('1')], undefined, true, true],
    ['does not come again', [move('1'), move('0')], '0', true, false],
    ['comes after one that failed', [move('1'), move('0', 'failed')], '0', true, true],
    ['does not come where something lay there', [move('1')], '1', true, false],
    ['can be switched off', [move('1')], '0', false, false],
  ] as const)('%s', (_, transactions, totalBalance, isOn, isShown) => {
    if (totalBalance) reactQueryService.queryClient.setQueryData(queryKey, { totalBalance });
    const state = stateOf([...transactions], isOn);
    expect(shouldShowMoneyFirstTimeDepositAnimation(state, transactions[0])).toBe(isShown);
  });
});
