/*
 * Changes accounts and contacts on one phone and expects to find them on a second one opened
 * later. The two phones share a world and a wallet, so the names, the added account and the
 * contact have to travel by way of that world.
 */
import { testWallets } from 'local-world';
import { it } from 'vitest';
import { accountsScreen } from '../drivers/accounts';
import { contactForm, contactsScreen } from '../drivers/contacts';
import { menuScreen } from '../drivers/menu';
import { setStage } from '../support/openApp';

it('shows the accounts and contacts of one phone on another that has the same phrase', async () => {
  const { openPhone } = await setStage();
  const { funded, manyAccounts } = testWallets;
  const one = await openPhone({ wallet: funded });
  await accountsScreen(one).open();
  await accountsScreen(one).rename('Account 1', 'Savings');
  await accountsScreen(one).add();
  // Waits until the added account is listed before going on, since the second phone is to find it.
  await accountsScreen(one).row('Account 2').waitFor();
  await accountsScreen(one).select('Savings');
  await menuScreen(one).open();
  await menuScreen(one).choose('CONTACTS');
  await contactsScreen(one).openForm();
  // The address is taken from another test wallet, so the contact does not stand for an account of
  // this one.
  await contactForm(one).save({ name: 'Ada', address: manyAccounts.addresses[0] });

  // Opened after the changes, so this phone has to fetch them rather than watch them happen.
  const two = await openPhone({ wallet: funded });
  await accountsScreen(two).open();
  // The new name proves that the renaming arrived; an untouched wallet would list "Account 1"
  // here.
  await accountsScreen(two).row('Savings').waitFor();
  await accountsScreen(two).row('Account 2').waitFor();
  await accountsScreen(two).select('Savings');
  await menuScreen(two).open();
  await menuScreen(two).choose('CONTACTS');
  await contactsScreen(two).row('Ada').waitFor();
});
