/*
 * Syncs contacts between test phones through a local back end and checks that phones with the same
 * phrase converge, that bad answers change no contacts, and that contact details are not sent in
 * readable form. Each test has a world of its own, so entries and request logs do not carry over.
 * A contact change starts its upload in the background: `settle` waits for such uploads, while
 * `sync` compares all contacts with the stored entries. Outcomes are read from the contact list,
 * the count of PUT requests or the raw entries.
 */
import { controlWorld, type LocalWorld, startLocalWorld } from 'local-world';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { createTestPhone, OTHER_PHRASE, PASSWORD } from '~/test/createTestPhone';

const ADA = '0xAdA0000000000000000000000000000000000AdA';
const BOB = '0xB0B0000000000000000000000000000000000B0b';
const EVE = '0xEEe0000000000000000000000000000000000EeE';

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
beforeEach(async () => {
  world = await startLocalWorld();
  control = controlWorld(world.url);
  // Vitest runs a function returned by `beforeEach` as the cleanup after the test.
  return () => world.stop();
});

type Phone = Awaited<ReturnType<typeof createTestPhone>>;

/**
 * Phones created without a phrase share the default one, and so act as two devices of the same
 * user.
 */
async function createSignedInPhone(phrase?: string): Promise<Phone> {
  const phone = await createTestPhone({ worldUrl: world.url, phrase });
  await phone.authentication.performSignIn();
  return phone;
}

const sync = ({ storage }: Phone) => storage.syncContactsWithUserStorage();
/**
 * Covers the uploads pending at the moment of the call; a later change needs another call.
 */
const settle = ({ storage }: Phone) => Promise.all(storage.contactWork.writes.values());
/**
 * Sorted, so that comparisons do not depend on the order of the list. A memo is appended, as in
 * `Bob: rent`.
 */
const names = ({ contacts }: Phone) =>
  contacts
    .list()
    .map(({ name, memo }) => (memo ? `${name}: ${memo}` : name))
    .sort();
const countWrites = async () =>
  (await control.readRequests('user-storage')).filter(({ method }) => method === 'PUT').length;

describe('two phones with the same phrase', () => {
  it('reach the same contacts, whatever was changed on each while one was offline', async () => {
    const [one, two] = [await createSignedInPhone(), await createSignedInPhone()];
    one.contacts.set(ADA, 'Ada', '0x1');
    one.contacts.set(BOB, 'Bob', '0x1', 'rent');
    one.contacts.set(EVE, 'Eve', '0x89');
    await settle(one);
    await sync(two);
    expect(names(two)).toEqual(['Ada', 'Bob: rent', 'Eve']);

    two.network.isDown = true;
    // Three cases at once: a deletion and a rename made on this phone alone, and a memo that the
    // other phone changes too.
    two.contacts.delete('0x1', ADA);
    two.contacts.set(BOB, 'Bob', '0x1', 'old rent');
    two.contacts.set(EVE, 'Evelyn', '0x89');
    // Passes although the network is down, so a failed upload does not show here; the changes have
    // to wait for a later sync.
    await settle(two);
    // Gives the two edits of Bob different clock times, so that `new rent` is clearly the later
    // one.
    await new Promise((resolve) => setTimeout(resolve, 5));
    one.contacts.set(BOB, 'Bob', '0x1', 'new rent');
    await settle(one);
    await expect(sync(two)).rejects.toThrow('Network request failed');
    expect(names(two)).toEqual(['Bob: old rent', 'Evelyn']);

    two.network.isDown = false;
    // The order matters: the phone that was offline uploads its changes first, so that the other
    // one can read them.
    await sync(two);
    await sync(one);
    expect(names(one)).toEqual(['Bob: new rent', 'Evelyn']);
    expect(names(two)).toEqual(names(one));
    // Both phones agree from here on, so another round of syncs must not write anything.
    const writes = await countWrites();
    await sync(one);
    await sync(two);
    expect(await countWrites()).toBe(writes);

    const requests = JSON.stringify(await control.readRequests('user-storage')).toLowerCase();
    // The addresses have mixed case and could be sent in another, so both sides are compared in
    // lower case.
    for (const secret of [ADA, BOB, 'Evelyn', 'rent']) expect(requests).not.toContain(secret.toLowerCase());
  });

  it('lose nothing when a sync is killed between reading and writing', async () => {
    const [one, two] = [await createSignedInPhone(), await createSignedInPhone()];
    one.contacts.set(ADA, 'Ada', '0x1');
    await settle(one);
    two.network.isDown = true;
    two.contacts.set(BOB, 'Bob', '0x1');
    await settle(two);
    two.network.isDown = false;
    // Restricts the failure to the upload. The sync still reads Ada, as the names below show, and
    // then its write gets the 503.
    await control.setScenario('user-storage', 'failing', { only: '"entries"' });
    await expect(sync(two)).rejects.toThrow('503');
    expect(names(two)).toEqual(['Ada', 'Bob']);
    await control.setScenario('user-storage', 'normal');
    await sync(two);
    await sync(one);
    expect(names(one)).toEqual(['Ada', 'Bob']);
  });
});

it('keeps a contact that is added again after a phone with a fast clock deleted it', async () => {
  const [one, two] = [await createSignedInPhone(), await createSignedInPhone()];
  one.contacts.set(ADA, 'Ada', '0x1');
  await settle(one);
  await sync(two);
  // The clock stands still one hour ahead, so the deletion happens at a time 3,600,000 ms in the
  // future.
  const ahead = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 3_600_000);
  two.contacts.delete('0x1', ADA);
  await settle(two);
  ahead.mockRestore();
  await sync(one);
  expect(names(one)).toEqual([]);
  // By the clock, this is earlier than the deletion, and yet it has to win on both phones.
  one.contacts.set(ADA, 'Ada again', '0x1');
  await settle(one);
  for (const phone of [one, two]) await sync(phone);
  expect([names(one), names(two)]).toEqual([['Ada again'], ['Ada again']]);
});

it('stores a change made while all contacts were compared', async () => {
  const [one, two] = [await createSignedInPhone(), await createSignedInPhone()];
  one.contacts.set(ADA, 'Ada', '0x1');
  await settle(one);
  // Subscribed before the sync starts, as the change of state could otherwise be missed.
  const begun = new Promise<void>((resolve) =>
    one.root.subscribe('UserStorageController:stateChange', (state) => state.isContactSyncingInProgress && resolve()),
  );
  const running = sync(one);
  await begun;
  one.contacts.set(BOB, 'Bob', '0x1');
  // There is no `settle` here on purpose of the check: once the running sync ends, Bob must be
  // stored as well.
  await running;
  await sync(two);
  expect(names(two)).toEqual(['Ada', 'Bob']);
});

it("starts a sync for the next wallet while the previous wallet's one is still running", async () => {
  const phone = await createSignedInPhone();
  phone.contacts.set(ADA, 'Ada', '0x1');
  await settle(phone);
  await control.setScenario('user-storage', 'slow');
  await control.forgetRequests('user-storage');
  // The rejection is handled at once, because this sync may fail after the wallet is cleared, and
  // an unhandled rejection would fail the test run.
  const hanging = sync(phone).catch(() => undefined);
  // Waits until the slow request is on its way, so that the wallet is cleared in the middle of the
  // sync.
  await expect.poll(() => control.readRequests('user-storage')).toHaveLength(1);
  phone.storage.clearState();
  phone.contacts.clear();
  await control.setScenario('user-storage', 'normal');
  // Has to start a run of its own: joining the hanging one would not bring Ada back to the emptied
  // list.
  await sync(phone);
  expect(names(phone)).toEqual(['Ada']);
  phone.contacts.delete('0x1', ADA);
  // Ada is deleted before the old sync ends. If its late answer were still applied, she would
  // reappear.
  await hanging;
  expect(names(phone)).toEqual([]);
});

describe('a malicious back end', () => {
  it('cannot change the phone with swapped, altered, invented or old entries', async () => {
    const phone = await createSignedInPhone();
    phone.contacts.set(ADA, 'Ada', '0x1');
    phone.contacts.set(BOB, 'Bob', '0x1');
    await settle(phone);
    // Read before the rename and the deletion, so these entries are genuine but out of date.
    const old = await control.run('user-storage', 'readEntries', {});
    phone.contacts.set(BOB, 'Robert', '0x1');
    phone.contacts.delete('0x1', ADA);
    await settle(phone);

    const [first, second] = old as [(typeof old)[0], (typeof old)[0]];
    // `swapped` puts each text under the other's key, `altered` overwrites characters 40 to 43 and
    // keeps the length, `invented` was never encrypted, and `old` replays the earlier state.
    const forgeries = {
      swapped: [
        { ...first, data: second.data },
        { ...second, data: first.data },
      ],
      altered: old.map((entry) => ({ ...entry, data: `${entry.data.slice(0, 40)}AAAA${entry.data.slice(44)}` })),
      invented: [{ ...first, key: 'ab'.repeat(32), data: btoa('x'.repeat(80)) }],
      old,
    };
    for (const forged of Object.values(forgeries)) {
      await control.run('user-storage', 'writeEntries', forged);
      await sync(phone);
      // The same result is due each time: neither the former name Bob nor the deleted Ada may
      // return.
      expect(names(phone)).toEqual(['Robert']);
    }
    expect(phone.reports.map(String)).toContainEqual(expect.stringContaining('could not be opened'));
  });

  it.each(['failing', 'wrong', 'empty', 'down'])('changes nothing on the phone when it is %s', async (scenario) => {
    const phone = await createSignedInPhone();
    phone.contacts.set(ADA, 'Ada', '0x1');
    await settle(phone);
    await control.setScenario('user-storage', scenario);
    // Whether the sync rejects may differ by scenario; what counts is that Ada stays.
    await sync(phone).catch(() => undefined);
    expect(names(phone)).toEqual(['Ada']);
  });

  it('returns nothing to a wallet with another phrase', async () => {
    const one = await createSignedInPhone();
    one.contacts.set(ADA, 'Ada', '0x1');
    await settle(one);
    const stranger = await createSignedInPhone(OTHER_PHRASE);
    await sync(stranger);
    expect(names(stranger)).toEqual([]);
    const { profileId } = await stranger.authentication.getSessionProfile();
    const entries = await control.run('user-storage', 'readEntries', {});
    // Files the entries under the stranger's own profile, so that the profile no longer separates
    // them and the encryption has to.
    await control.run(
      'user-storage',
      'writeEntries',
      entries.map((entry) => ({ ...entry, profile: profileId })),
    );
    await sync(stranger);
    expect(names(stranger)).toEqual([]);
  });
});

it("stores nothing while a switch is off, for the wallet's own accounts, or for a contact without a name", async () => {
  const phone = await createSignedInPhone();
  // The `*` in place of a chain id marks one of the wallet's own accounts, which is not synced as
  // a contact.
  phone.contacts.set(ADA, 'Own account', '*');
  phone.contacts.set(ADA, '  ', '0x1');
  await phone.storage.setIsBackupAndSyncFeatureEnabled('contactSyncing', false);
  phone.contacts.set(BOB, 'Bob', '0x1');
  await settle(phone);
  await sync(phone);
  expect(await countWrites()).toBe(0);
  await phone.storage.setIsBackupAndSyncFeatureEnabled('contactSyncing', true);
  await sync(phone);
  // Bob was added while the switch was off and is uploaded now. The own account and the blank name
  // still stay out, which leaves one entry.
  expect(await control.run('user-storage', 'readEntries', {})).toHaveLength(1);
});

it('reads what an earlier version has stored', async () => {
  // Encrypted with the test phrase's storage key. If this fails, users lose their synced data.
  const phone = await createSignedInPhone();
  const { profileId } = await phone.authentication.getSessionProfile();
  const stored = {
    profile: profileId,
    feature: 'addressBook',
    key: 'e14a179e49ce3f91a023f575eccc199bf8e5b77b120b398f5629e95cfadd76da',
    data: 'aYt2T36qOHq0ee5k/3rlChyL9lw9imI5aqPFNXh44tEGE3wd3AvWPP5w2XZaffBxv9ooXzm1UUDejhOHzarfYd4Y2SsZDa5I80qV6eDt5YPAqTTF7Io9AZ3waj7seX3imw48iSlY/HPMHiRcnLqYStejZTM2+eASIqML1tk=',
  };
  await control.run('user-storage', 'writeEntries', [stored]);
  await sync(phone);
  expect(names(phone)).toEqual(['Ada']);
  phone.contacts.set(ADA, 'Ada Lovelace', '0x1');
  await settle(phone);
  // Still one entry: the new name replaced the old text under the same key. A changed key
  // derivation would leave two.
  expect(await control.run('user-storage', 'readEntries', {})).toHaveLength(1);
});

it('does not change a switch when the wallet cannot sign in', async () => {
  // Not signed in, so enabling the switch needs a sign-in first, which then fails for lack of a
  // network.
  const phone = await createTestPhone({ worldUrl: world.url });
  await phone.storage.setIsBackupAndSyncFeatureEnabled('contactSyncing', false);
  phone.network.isDown = true;
  await expect(phone.storage.setIsBackupAndSyncFeatureEnabled('contactSyncing', true)).rejects.toThrow(
    'UserStorageController - failed to enable contactSyncing - Network request failed',
  );
  // The failed attempt must also end the loading state, not just leave the switch off.
  expect(phone.storage.state).toMatchObject({ isContactSyncingEnabled: false, isBackupAndSyncUpdateLoading: false });
  await phone.keyrings.setLocked();
  await expect(phone.storage.performGetStorage('addressBook.x')).rejects.toThrow('wallet is locked');
  await phone.keyrings.submitPassword(PASSWORD);
});
