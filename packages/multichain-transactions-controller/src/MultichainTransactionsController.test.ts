import type { AccountsControllerActions, AccountsControllerEvents } from '@nembra/accounts-controller';
import type { KeyringControllerActions } from '@nembra/keyring-controller';
import type { MoxelControllerActions } from '@nembra/moxel-utils';
import { SolScope } from '@nembra/primitives';
import { sampleSolanaAccount, TestRootMessenger } from '@nembra/test-kit';
import { expect, it } from 'vitest';
import { MultichainTransactionsController } from './MultichainTransactionsController';
import type { MultichainTransactionsControllerMessenger } from './types';

const account = { ...sampleSolanaAccount, metadata: { ...sampleSolanaAccount.metadata, moxel: { id: 'npm:solana' } } };

const transaction = (id: string, status: string, timestamp: number | null) => ({
  id,
  status,
  timestamp,
  chain: SolScope.Mainnet,
  account: account.id,
  type: 'send',
  from: [],
  to: [],
  fees: [],
});

function setUp() {
  const root = new TestRootMessenger<
    AccountsControllerActions | KeyringControllerActions | MoxelControllerActions,
    AccountsControllerEvents
  >();
  let answer: (page: object) => void = () => undefined;
  root.answer({
    'AccountsController:listMultichainAccounts': () => [account],
    'KeyringController:getState': () => ({ isUnlocked: true, keyrings: [] }),
    'MoxelController:handleRequest': () =>
      new Promise((resolve) => {
        answer = resolve;
      }),
  });
  const controller = new MultichainTransactionsController({
    messenger: root.createChild('MultichainTransactionsController', {
      actions: [
        'AccountsController:listMultichainAccounts',
        'KeyringController:getState',
        'MoxelController:handleRequest',
      ],
      events: [
        'AccountsController:accountAdded',
        'AccountsController:accountRemoved',
        'AccountsController:accountTransactionsUpdated',
      ],
    }) as unknown as MultichainTransactionsControllerMessenger,
  });
  return {
    controller,
    push: (...transactions: object[]) =>
      root.publishAs('AccountsController:accountTransactionsUpdated', {
        transactions: { [account.id]: transactions },
      } as never),
    answer: (...data: object[]) => answer({ data, next: null }),
    list: () =>
      controller.state.nonEvmTransactions[account.id]?.[SolScope.Mainnet]?.transactions.map(
        ({ id, status }) => `${id} ${status}`,
      ),
  };
}

it('a slow page does not undo a later report from the Moxel', async () => {
  const { controller, push, answer, list } = setUp();
  push(transaction('paid', 'submitted', 20));
  const reading = controller.updateTransactionsForAccount(account.id);
  push(transaction('paid', 'confirmed', 21), transaction('just sent', 'submitted', 30));
  answer(transaction('paid', 'submitted', 20), transaction('old', 'confirmed', 10));
  await reading;
  expect(list()).toEqual(['just sent submitted', 'paid confirmed', 'old confirmed']);
});

it('removes pending transactions that are missing on the chain, and keeps those sent after the page was requested', async () => {
  const { controller, push, answer, list } = setUp();
  push(transaction('replaced', 'unconfirmed', null), transaction('lost', 'submitted', 20));
  const reading = controller.updateTransactionsForAccount(account.id);
  push(transaction('just sent', 'submitted', 30), transaction('lost', 'failed', 20));
  answer(transaction('replacement', 'confirmed', 25));
  await reading;
  expect(list()).toEqual(['just sent submitted', 'replacement confirmed', 'lost failed']);
});
