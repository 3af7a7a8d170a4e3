/*
 * Opens a wallet in the browser, joins a feature's views, alerts and rows through `gatherTables`,
 * and asks for a staking deposit to see how the confirmation screen uses them. Both screen tests
 * end by reading the controller's state, where `unapproved` shows that the request has not been
 * accepted. `confirmLater` and `raise` carry callbacks out of the rendered components, so that the
 * second test can act between two renders. The last test calls `findView` directly, without a
 * screen.
 */
import { Button, Text } from '@nembra/design-system';
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { QXM_ORIGIN } from '~/constants/origins';
import { Engine } from '~/core/Engine';
import { openPayingWallet } from '~/test/openPayingWallet';
import { gatherTables } from '~/util/tables';
import {
  type Alert,
  type ConfirmationFooterProps,
  type ConfirmationView,
  type ConfirmTables,
  RowAlertKey,
  Severity,
} from './index';
import { findView } from './info/findView';
import { AlertModalSelectorsIDs } from './testIds';

const DEPOSIT: ConfirmationView = {
  Info: () => <Text>Into the pool</Text>,
  getTitle: () => ({ title: 'Stake' }),
  // This footer ignores `isDisabled`, but must still not get past an alert.
  Footer: ({ onConfirm }) => <Button onPress={onConfirm}>Stake now</Button>,
  showsOwnBatches: true,
};

/**
 * `lines` is spread last, so a `views` given there replaces the default table as a whole instead
 * of merging with it.
 */
function join(lines: Partial<ConfirmTables>) {
  gatherTables({ confirm: () => ({ views: { stakingDeposit: () => DEPOSIT }, ...lines }) });
}

it("draws a feature's view, title, row and footer, and its footer cannot skip an unread danger", async () => {
  const { ask, from } = await openPayingWallet();
  const danger: Alert = { key: 'pool_closing', severity: Severity.Danger, message: 'The pool is closing' };
  join({ alerts: { pool: () => () => [danger] }, rows: { insight: () => () => <Text>An insight</Text> } });
  const { transactionMeta } = await ask({ to: from, value: '0x1' }, { type: TransactionType.stakingDeposit });

  for (const text of ['Stake', 'Into the pool', 'An insight']) {
    await expect.element(page.getByText(text, { exact: true })).toBeVisible();
  }
  const sheet = page.getByTestId(AlertModalSelectorsIDs.CONTAINER);
  // Presses have no effect while the request is still being checked.
  await expect
    .poll(async () => {
      // Pressing only while the sheet is absent lets the poll repeat a press that came too early,
      // but not press again once the sheet is open.
      if (!sheet.query()) await page.getByRole('button', { name: 'Stake now' }).click();
      return sheet.query();
    })
    .not.toBeNull();
  const { transactions } = Engine.context.TransactionController.state;
  expect(transactions.find(({ id }) => id === transactionMeta.id)?.status).toBe('unapproved');
});

let confirmLater: (() => void) | undefined;
let raise: (alerts: Alert[]) => void = () => undefined;

/**
 * Keeps the `onConfirm` of the render that was pressed instead of calling it, like a footer that
 * has slow work to do first.
 */
const WaitingFooter = ({ onConfirm, isDisabled }: ConfirmationFooterProps) => (
  <Button isDisabled={isDisabled} onPress={() => (confirmLater = onConfirm)}>
    Stake now
  </Button>
);

function usePoolAlerts() {
  const [alerts, setAlerts] = useState<Alert[]>([
    { key: 'pool_dear', field: RowAlertKey.EstimatedFee, severity: Severity.Warning, message: 'The fee is high' },
  ]);
  // React's state setter also works outside the component, and calling it renders the screen again
  // with the new alerts.
  raise = setAlerts;
  return alerts;
}

it('shows a warning whose row the view lacks, and does not send a late confirmation past a new alert', async () => {
  const { ask, from } = await openPayingWallet();
  join({
    views: { stakingDeposit: () => ({ ...DEPOSIT, Footer: WaitingFooter }) },
    alerts: { pool: () => usePoolAlerts },
  });
  const { transactionMeta } = await ask({ to: from, value: '0x1' }, { type: TransactionType.stakingDeposit });
  await expect.element(page.getByText('The fee is high')).toBeVisible();
  await page.getByRole('button', { name: 'Stake now' }).click();

  raise([{ key: 'pool_closing', severity: Severity.Danger, message: 'The pool is closing' }]);
  await expect.element(page.getByText('The pool is closing')).toBeVisible();
  // This callback dates from when the warning was the only alert, yet it has to open the sheet for
  // the danger raised since.
  confirmLater?.();
  await expect.element(page.getByTestId(AlertModalSelectorsIDs.CONTAINER)).toBeVisible();
  const { transactions } = Engine.context.TransactionController.state;
  expect(transactions.find(({ id }) => id === transactionMeta.id)?.status).toBe('unapproved');
});

// The first batch gets `DEPOSIT` through its inner deposit, because that view sets
// `showsOwnBatches`. In the second, no joined view fits the inner type; in the third, the deposit
// is the same but the batch comes from a site.
it.each([
  { origin: QXM_ORIGIN, inner: TransactionType.stakingDeposit, view: DEPOSIT },
  { origin: QXM_ORIGIN, inner: TransactionType.contractInteraction, view: undefined },
  { origin: 'https://harbor.example', inner: TransactionType.stakingDeposit, view: undefined },
])('finds the view for a batch of $origin with a transfer and a $inner', ({ origin, inner, view }) => {
  join({});
  const nestedTransactions = [{ type: TransactionType.tokenMethodTransfer }, { type: inner }];
  expect(findView({ type: TransactionType.batch, origin, nestedTransactions } as TransactionMeta)).toBe(view);
});
