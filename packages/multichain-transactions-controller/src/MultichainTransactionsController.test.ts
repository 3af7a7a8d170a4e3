/*
 * Runs the controller against a fake root messenger that plays the account list, the keyring and
 * the Moxel. Transactions come in through push, as the Moxel's own reports, or through pages that
 * the controller requests. By default a request stays open until the test calls answer, so a
 * report can arrive in between; serve replaces this with a chain that answers page by page. The
 * tests then compare the stored list, the cursors asked for and the known history.
 */
import type { AccountsControllerActions, AccountsControllerEvents } from '@nembra/accounts-controller';
import type { KeyringControllerActions } from '@nembra/keyring-controller';
import type { MoxelControllerActions } from '@nembra/moxel-utils';
import { SolScope } from '@nembra/primitives';
import { sampleSolanaAccount, TestRootMessenger } from '@nembra/test-kit';
import { expect, it } from 'vitest';
import { MultichainTransactionsController } from './MultichainTransactionsController';
import type { MultichainTransactionsControllerMessenger } from './types';

/**
 * The controller fetches nothing for an account without metadata.moxel.id, and drops reports about
 * it.
 */
const account = { ...sampleSolanaAccount, metadata: { ...sampleSolanaAccount.metadata, moxel: { id: 'npm:solana' } } };

/**
 * Timestamps are in seconds. A null one counts as 0, so the transaction sorts last.
 */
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
  // Does nothing until a request arrives. Each request replaces it, so only the latest one can be
  // answered.
  let answer: (page: object) => void = () => undefined;
  const asked: (string | undefined)[] = [];
  root.answer({
    'AccountsController:listMultichainAccounts': () => [account],
    'KeyringController:getState': () => ({ isUnlocked: true, keyrings: [] }),
    'MoxelController:handleRequest': ({ request }) => {
      asked.push((request.params as { pagination: { next?: string } }).pagination.next);
      return new Promise((resolve) => {
        answer = resolve;
      });
    },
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
    /** Answers all requests like a chain with these transactions, the newest first. */
    serve(count: () => number, findNext = (last: string): string => last) {
      // This takes the place of the handler above. It calls count at each request, so a test can
      // let the chain grow by changing its variable.
      root.answer({
        'MoxelController:handleRequest': async ({ request }) => {
          const { limit, next } = (request.params as { pagination: { limit: number; next?: string } }).pagination;
          asked.push(next);
          const all = Array.from({ length: count() }, (_, index) => count() - index);
          // The cursor is the id of the last transaction already sent, which is excluded. With 35
          // transactions, the first page is 35 to 26 and the next one starts at 25.
          const rest = all.filter((number) => !next || number < Number(next));
          const data = rest.slice(0, limit).map((number) => transaction(String(number), 'confirmed', number));
          return { data, next: rest.length > limit ? findNext(data.at(-1)!.id) : null };
        },
      });
    },
    asked,
    list: () =>
      controller.state.nonEvmTransactions[account.id]?.[SolScope.Mainnet]?.transactions.map(
        ({ id, status }) => `${id} ${status}`,
      ),
  };
}

// The page's submitted version of paid must not replace the confirmed one. The page lacks just
// sent, but that one was not pending when the page was requested, so it stays.
it('a slow page does not undo a later report from the Moxel', async () => {
  const { controller, push, answer, list } = setUp();
  push(transaction('paid', 'submitted', 20));
  const reading = controller.updateTransactionsForAccount(account.id);
  push(transaction('paid', 'confirmed', 21), transaction('just sent', 'submitted', 30));
  answer(transaction('paid', 'submitted', 20), transaction('old', 'confirmed', 10));
  await reading;
  expect(list()).toEqual(['just sent submitted', 'paid confirmed', 'old confirmed']);
});

// Only ids that were pending before the request can be dropped, here replaced and lost. By the
// time of the answer lost has failed, so it is no longer pending and stays. A page with fewer than
// ten transactions is taken to show all pending ones.
it('removes pending transactions that are missing on the chain, and keeps those sent after the page was requested', async () => {
  const { controller, push, answer, list } = setUp();
  push(transaction('replaced', 'unconfirmed', null), transaction('lost', 'submitted', 20));
  const reading = controller.updateTransactionsForAccount(account.id);
  push(transaction('just sent', 'submitted', 30), transaction('lost', 'failed', 20));
  answer(transaction('replacement', 'confirmed', 25));
  await reading;
  expect(list()).toEqual(['just sent submitted', 'replacement confirmed', 'lost failed']);
});

const countDown = (from: number, to: number) =>
  Array.from({ length: from - to + 1 }, (_, index) => `${from - index} confirmed`);

it('loads older transactions only on request, and fills the gap that more than a page of new ones has left', async () => {
  const { controller, push, serve, asked, list } = setUp();
  let count = 35;
  serve(() => count);
  await controller.updateTransactionsForAccount(account.id);
  expect(list()).toEqual(countDown(35, 26));
  push(transaction('36', 'confirmed', 36));
  count = 36;
  await controller.loadOlderTransactions(account.id);
  expect(list()).toEqual(countDown(36, 1));
  // Without a gap, a refresh leaves nothing to load.
  count = 40;
  asked.length = 0;
  // The page 40 to 31 contains 35, the newest one of the last refresh, so it joins the known
  // history and next stays null.
  await controller.updateTransactionsForAccount(account.id);
  await controller.loadOlderTransactions(account.id);
  expect([list(), asked]).toEqual([countDown(40, 1), [undefined]]);

  count = 60;
  // The page 60 to 51 does not reach 40, so the known history starts anew at 51. The older page
  // then brings 50 to 26, which closes the gap.
  await controller.updateTransactionsForAccount(account.id);
  expect(list()).toEqual([...countDown(60, 51), ...countDown(40, 1)]);
  expect(controller.state.knownHistories[account.id]).toMatchObject({ since: 51 });
  await controller.loadOlderTransactions(account.id);
  expect(list()).toEqual(countDown(60, 1));
});

it('finds the gap below a long report from the Moxel', async () => {
  const { controller, push, serve, list } = setUp();
  let count = 5;
  serve(() => count);
  await controller.updateTransactionsForAccount(account.id);
  count = 20;
  // Ten transactions without 5, the newest one known, make the controller read the first page by
  // itself. Nothing awaits that refresh, so the test polls for its result.
  push(...Array.from({ length: 10 }, (_, index) => transaction(String(20 - index), 'confirmed', 20 - index)));
  await expect.poll(() => controller.state.knownHistories[account.id]?.next).toBe('11');
  await controller.loadOlderTransactions(account.id);
  expect(list()).toEqual(countDown(20, 1));
});

it('stops at a Moxel that repeats its answer, and continues after one that has failed', async () => {
  const { controller, serve, asked } = setUp();
  // The first older page returns the cursor it was asked with, which sets next to null; the other
  // two calls then send no request.
  serve(
    () => 99,
    () => '90',
  );
  await controller.updateTransactionsForAccount(account.id);
  for (let time = 0; time < 3; time += 1) await controller.loadOlderTransactions(account.id);
  expect(asked).toEqual([undefined, '90']);

  serve(() => 200);
  await controller.updateTransactionsForAccount(account.id);
  // The error rejects the request before any state changes, so 191 stays the cursor. The retry
  // gets 190 to 166.
  serve(() => {
    throw new Error('The chain does not answer');
  });
  await expect(controller.loadOlderTransactions(account.id)).rejects.toThrow();
  serve(() => 200);
  await controller.loadOlderTransactions(account.id);
  expect(controller.state.knownHistories[account.id]).toMatchObject({ since: 166, next: '166' });
});

it('stores no more than the newest 200 transactions, and loads the others again', async () => {
  const { controller, serve, list } = setUp();
  let count = 230;
  serve(() => count);
  const loadAll = async () => {
    while (controller.state.knownHistories[account.id]?.next) await controller.loadOlderTransactions(account.id);
  };
  await controller.updateTransactionsForAccount(account.id);
  await loadAll();
  expect(list()).toEqual(countDown(230, 1));
  count = 231;
  // The page joins the known history, but 231 transactions exceed the limit, so those from 31 down
  // are cut. As 31 lies within the known span, the history shrinks to this page and next becomes
  // 222; otherwise the cut ones could not be loaded again.
  await controller.updateTransactionsForAccount(account.id);
  expect(list()).toEqual(countDown(231, 32));
  await loadAll();
  expect(list()).toEqual(countDown(231, 1));
});
