import { controlWorld, type LocalWorld, startLocalWorld, testWallets } from 'local-world';
import { beforeEach, describe, expect, it } from 'vitest';
import { createTestPhone, OTHER_PHRASE } from '~/test/createTestPhone';

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
beforeEach(async () => {
  world = await startLocalWorld();
  control = controlWorld(world.url);
  return () => world.stop();
});

type Phone = Awaited<ReturnType<typeof createTestPhone>>;
const createPhone = () => createTestPhone({ worldUrl: world.url });
const sync = ({ tree }: Phone) => tree.syncWithUserStorage();
const addAccount = ({ service, sources }: Phone) =>
  service.createNextMultichainAccountGroup({ entropySource: sources()[0]! });
const groupsOf = ({ tree }: Phone) => Object.values(tree.getAccountWalletObjects()[0]!.groups);
const show = ({ tree }: Phone) =>
  tree.getAccountWalletObjects().map(({ metadata, groups }) => [
    metadata.name,
    ...Object.values(groups).map((group) => {
      const { name, pinned, hidden } = group.metadata;
      return [name, ...(pinned ? ['pinned'] : []), ...(hidden ? ['hidden'] : [])].join();
    }),
  ]);
const countWrites = async () =>
  (await control.readRequests('user-storage')).filter(({ method }) => method === 'PUT').length;

describe('two phones of one phrase', () => {
  it('show the same accounts, names, pins and hidden ones, and then store nothing more', async () => {
    const one = await createPhone();
    await addAccount(one);
    await addAccount(one);
    const [first, second, third] = groupsOf(one);
    one.tree.setAccountWalletName(one.tree.getAccountWalletObjects()[0]!.id, 'Family');
    one.tree.setAccountGroupName(first!.id, 'Savings');
    one.tree.setAccountGroupPinned(second!.id, true);
    one.tree.setAccountGroupHidden(third!.id, true);
    await sync(one);

    const two = await createPhone();
    await sync(two);
    expect(show(two)).toEqual([['Family', 'Savings', 'Account 2,pinned', 'Account 3,hidden']]);
    expect(show(two)).toEqual(show(one));

    // Swap two names. Each alone would be refused, because the other group still has it.
    one.tree.setAccountGroupName(first!.id, 'Holidays');
    one.tree.setAccountGroupName(second!.id, 'Savings');
    one.tree.setAccountGroupName(first!.id, 'Account 2');
    await sync(one);
    await sync(two);
    expect(show(two)).toEqual([['Family', 'Account 2', 'Savings,pinned', 'Account 3,hidden']]);

    const writes = await countWrites();
    await sync(one);
    await sync(two);
    expect(await countWrites()).toBe(writes);
    const seen = JSON.stringify(await control.readRequests('user-storage'));
    for (const secret of ['Family', 'Savings', 'Holidays']) expect(seen).not.toContain(secret);
  });

  it('apply the later change when both have changed the same name, one of them offline', async () => {
    const [one, two] = [await createPhone(), await createPhone()];
    await addAccount(one);
    await sync(one);
    await sync(two);
    two.network.isDown = true;
    two.tree.setAccountGroupName(groupsOf(two)[0]!.id, 'From two, earlier');
    two.tree.setAccountGroupName(groupsOf(two)[1]!.id, 'Rent');
    await expect(sync(two)).rejects.toThrow('Network request failed');
    await new Promise((resolve) => setTimeout(resolve, 5));
    one.tree.setAccountGroupName(groupsOf(one)[0]!.id, 'Rent');
    await sync(one);
    two.network.isDown = false;
    for (const phone of [two, one, two]) await sync(phone);
    // Two accounts can't have the same name: the later one gets a number on both phones.
    expect(show(one)).toEqual([['Wallet 1', 'Rent (2)', 'Rent']]);
    expect(show(two)).toEqual(show(one));
    const writes = await countWrites();
    for (const phone of [one, two]) await sync(phone);
    expect(await countWrites()).toBe(writes);
  });
});

it('keeps a name chosen by the user when the other phone uses it as a default name', async () => {
  const [one, two] = [await createPhone(), await createPhone()];
  one.tree.setAccountGroupName(groupsOf(one)[0]!.id, 'Account 2');
  await addAccount(two);
  for (const phone of [one, two, one]) await sync(phone);
  expect(show(one)).toEqual([['Wallet 1', 'Account 2', 'Account 2 (2)']]);
  expect(show(two)).toEqual(show(one));
});

it('completes an interrupted sync with the next one', async () => {
  const [one, two] = [await createPhone(), await createPhone()];
  await addAccount(one);
  one.tree.setAccountWalletName(one.tree.getAccountWalletObjects()[0]!.id, 'Family');
  one.tree.setAccountGroupName(groupsOf(one)[1]!.id, 'Rent');
  await control.setScenario('user-storage', 'answer-lost', { only: '"entries"' });
  await expect(sync(one)).rejects.toThrow();
  await control.setScenario('user-storage', 'normal');
  two.tree.setAccountGroupName(groupsOf(two)[0]!.id, 'Savings');
  // Two simultaneous syncs can overwrite each other; the next ones resolve it.
  for (const phone of [two, one, two, one]) await sync(phone);
  expect(show(one)).toEqual([['Family', 'Savings', 'Rent']]);
  expect(show(two)).toEqual(show(one));
});

it('keeps the wallets of two phrases apart, in whichever order they were imported', async () => {
  const one = await createPhone();
  await one.importPhrase(OTHER_PHRASE);
  one.tree.setAccountWalletName(one.tree.getAccountWalletObjects()[1]!.id, 'Other');
  await sync(one);
  const two = await createTestPhone({ worldUrl: world.url, phrase: OTHER_PHRASE });
  await sync(two);
  expect(show(two)).toEqual([['Other', 'Account 1']]);
});

it('migrates the records of an older version once', async () => {
  const phone = await createPhone();
  const [first, second] = testWallets.manyAccounts.addresses;
  await phone.storage.performBatchSetStorage('accounts', [
    ['one', JSON.stringify({ v: '1', a: first, n: 'From before', nlu: 5 })],
    ['two', JSON.stringify({ v: '1', a: second, n: 'Second' })],
  ]);
  await sync(phone);
  expect(show(phone)).toEqual([['Wallet 1', 'From before', 'Second']]);
  await control.forgetRequests('user-storage');
  await sync(phone);
  expect((await control.readRequests('user-storage')).map(({ path }) => path)).not.toContainEqual(
    expect.stringMatching(/accounts$/),
  );
});

it.each([
  { record: { groupIndex: 1e9, name: { value: 'Far', lastUpdatedAt: 9 } }, why: 'a billion accounts' },
  { record: { groupIndex: 0, name: { value: 7, lastUpdatedAt: 9 } }, why: 'a name that is none' },
  { record: { name: { value: 'Nowhere', lastUpdatedAt: 9 } }, why: 'no place' },
])('reports a stored record with $why, and goes on', async ({ record }) => {
  const phone = await createPhone();
  await phone.storage.performSetStorage('multichain_accounts_groups.0', JSON.stringify(record));
  await sync(phone);
  expect(show(phone)).toEqual([['Wallet 1', 'Account 1']]);
  expect(String(phone.reports[0])).toContain('Invalid user storage group data: Invalid user storage data: [');
});

it.each(['failing', 'silent', 'wrong', 'empty'])('restores a wallet while the storage is %s', async (scenario) => {
  const phone = await createPhone();
  phone.tree.setAccountGroupName(groupsOf(phone)[0]!.id, 'Savings');
  await control.setScenario('user-storage', scenario);
  const startedAt = Date.now();
  await phone.tree.syncWithUserStorageAtLeastOnce();
  // Restoring must not wait for the time-out of a silent storage, which is 15 seconds.
  expect(Date.now() - startedAt).toBeLessThan(10_000);
  expect(show(phone)).toEqual([['Wallet 1', 'Savings']]);
});
