/*
 * Lists the addresses of all accounts that the accounts controller holds, read afresh at each
 * call.
 */
import type { Hex } from '@nembra/primitives';
import type { TransactionControllerMessenger } from '../messenger';

export function getOwnAddresses(messenger: TransactionControllerMessenger): Hex[] {
  const { accounts } = messenger.call('AccountsController:getState').internalAccounts;
  return Object.values(accounts).map(({ address }) => address as Hex);
}
