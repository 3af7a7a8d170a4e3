import type { Caip25CaveatValue } from '@nembra/caip25';
import { type CaipAccountId, type InternalAccount, SolScope } from '@nembra/primitives';
import { createSampleAccount, sampleAccount, sampleSolanaAccount } from '@nembra/test-kit';
import { afterEach, expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import type { RunningEngine } from '~/core/Engine/types';
import { AccountChangeNotifier, SOLANA } from './AccountChangeNotifier';

const FIRST = sampleSolanaAccount;
const SECOND = createSampleAccount({ ...FIRST, id: 'second', address: 'SecondSolanaAddress1111111111111111111111111' });

const sessionOf = (accounts: InternalAccount[], isWanted = true): Caip25CaveatValue => ({
  requiredScopes: {},
  optionalScopes: {
    [SolScope.Devnet]: { accounts: accounts.map(({ address }) => `${SolScope.Devnet}:${address}` as CaipAccountId) },
  },
  sessionProperties: isWanted ? { [SOLANA.property]: true } : {},
  isMultichainOrigin: true,
});

function setUp(session: Caip25CaveatValue | undefined, selected: InternalAccount = FIRST) {
  const context = {
    AccountsController: { getAccountByAddress: () => undefined },
    AccountTreeController: { getAccountsFromSelectedAccountGroup: () => [sampleAccount, selected] },
  };
  EngineHolder.hold({ context } as unknown as RunningEngine);
  const told = vi.fn();
  return { told, notifier: new AccountChangeNotifier(SOLANA, () => session, told) };
}

afterEach(() => EngineHolder.hold(undefined));

it('reports a selected account once, and only to sites that may see it and have asked for it', () => {
  const { told, notifier } = setUp(sessionOf([FIRST, SECOND]));
  for (const account of [FIRST, sampleAccount, SECOND, SECOND]) notifier.handleSelectedAccountChange(account);
  expect(told.mock.calls).toEqual([[[SECOND.address], SolScope.Mainnet]]);
  for (const session of [undefined, sessionOf([FIRST]), sessionOf([FIRST, SECOND], false)]) {
    const other = setUp(session);
    other.notifier.handleSelectedAccountChange(SECOND);
    expect(other.told).not.toHaveBeenCalled();
  }
});

it('reports the first account to a site that was opened while the second one was selected', () => {
  const { told, notifier } = setUp(sessionOf([FIRST, SECOND]), SECOND);
  notifier.handleSelectedAccountChange(FIRST);
  expect(told.mock.calls).toEqual([[[FIRST.address], SolScope.Mainnet]]);
});

it('reports the selected account to a new connection, or one that it may see', () => {
  const { told, notifier } = setUp(sessionOf([FIRST]), SECOND);
  notifier.notifyCurrentAccount();
  expect(told.mock.calls).toEqual([[[FIRST.address], SolScope.Mainnet]]);
});

it('reports that the last account is gone', () => {
  const { told, notifier } = setUp(undefined);
  notifier.handleScopeChanges(sessionOf([SECOND, FIRST]), sessionOf([SECOND]));
  notifier.handleScopeChanges(sessionOf([]), sessionOf([SECOND]));
  expect(told.mock.calls).toEqual([[[], SolScope.Mainnet]]);
});
