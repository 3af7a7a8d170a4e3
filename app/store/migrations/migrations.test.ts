/*
 * Fills a simulated phone with the stored files of older installs, runs bringStoredStateUpToDate
 * on them and checks what is stored afterwards. In the storage tests, put writes an install, the
 * migration runs, and the outcome is read back, often through readFiles. The vault and the
 * installs are made once and shared, so a test that needs other content builds new objects from
 * them. The test with wrong types leaves storage out and runs the list of steps directly on
 * altered copies of the state.
 */
import { isRecord } from '@nembra/primitives';
import { testWallets } from 'local-world';
import { createStoredInstalls, type StoredInstall, storedInstallFacts } from 'local-world/wallets';
import { beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { fileStorage } from '~/platform/file-storage';
import { diskFolder } from '~/platform/simulated-phone';
import { clearPhone } from '~/test/clearPhone';
import { createVault } from '~/test/filesOfWallet';
import { AppLogger } from '~/util/logger';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';
import { bringStoredStateUpToDate } from './bringStoredStateUpToDate';
import { migrations } from './steps';
import { readPath, recordAt, recordsOf } from './steps/defineMigration';
import { version as present } from './version';

const { recoveryPhrase, password } = testWallets.funded;
/**
 * The installs have the second address selected, so a migration that falls back to the first
 * account is noticed.
 */
const addresses = [testWallets.funded.addresses[0], '0x0D3eB21b6b21833A4939Cfff4810E9AE0758e12C'] as const;

let vault: string;
let installs: StoredInstall[];

// The vault comes first because the installs contain its text. It is made only once, since the
// tests compare that text literally.
beforeAll(async () => {
  vault = await createVault({ recoveryPhrase, password, addresses });
  installs = createStoredInstalls({ vault, addresses });
});
// Restoring comes first: a test can leave behind a write that fails or a fixed clock. The logger
// is then silenced anew, because restoring also removes its spies.
beforeEach(async () => {
  vi.restoreAllMocks();
  await clearPhone();
  vi.spyOn(AppLogger, 'error').mockReturnValue();
  vi.spyOn(AppLogger, 'log').mockReturnValue();
});

async function put({ files, older = {} }: StoredInstall): Promise<void> {
  for (const [name, text] of Object.entries(files)) await fileStorage.write(name, text);
  for (const [key, text] of Object.entries(older)) await diskFolder('older').write(key, text);
}

/**
 * Parses every file as JSON, so a file that holds anything else fails the test instead of being
 * passed over.
 */
async function readFiles(): Promise<Record<string, unknown>> {
  const names = await fileStorage.list();
  const texts = await Promise.all(names.map(async (name) => [name, JSON.parse((await fileStorage.read(name)) ?? '')]));
  return Object.fromEntries(texts);
}

// The stored version is the index of the last step that has run. So -1 runs the steps from index 0
// on, and 138 begins with step 139.
describe.each([-1, 40, 100, 138])('an install of version %s', (version) => {
  // Looked up only when a test runs: this body is executed during collection, before beforeAll has
  // filled the installs.
  const find = () => installs.find((install) => install.version === version)!;

  it('is migrated without losing anything', async () => {
    await put(find());
    await bringStoredStateUpToDate();
    const files = await readFiles();
    const { accountNames, contact, network, nft, payment, site, token } = storedInstallFacts;
    const readAccounts = (...keys: string[]) =>
      readPath(files, ['persist-AccountsController', 'internalAccounts', ...keys]);
    const selectedAccount = String(readAccounts('selectedAccount'));
    const assetId = `eip155:1/erc20:${token.address}`;
    expect(readAccounts('accounts', selectedAccount, 'address')).toBe(addresses[1]);
    expect(recordsOf(readAccounts('accounts')).map(([, account]) => readPath(account, ['metadata', 'name']))).toEqual(
      accountNames,
    );
    // Fields not named here may differ, but arrays must have the same length: a second RPC
    // endpoint or a duplicate transaction would fail. The vault must be the same text, not just an
    // equivalent one.
    expect(files).toMatchObject({
      'persist-root': { _persist: { version: present } },
      'persist-KeyringController': { vault },
      'persist-NetworkController': {
        selectedNetworkClientId: 'mainnet',
        networkConfigurationsByChainId: {
          [network.chainId]: {
            name: network.name,
            nativeCurrency: network.nativeCurrency,
            rpcEndpoints: [{ url: network.rpcUrl }],
          },
        },
      },
      'persist-AddressBookController': {
        addressBook: { '0x1': { [contact.address]: { ...contact, chainId: '0x1' } } },
      },
      'persist-NftController': {
        allNfts: { [addresses[1].toLowerCase()]: { '0x1': [{ ...nft, chainId: '0x1', standard: 'ERC721' }] } },
      },
      'persist-TransactionController': {
        transactions: [{ ...payment, chainId: '0x1', txParams: { to: contact.address } }],
      },
      'persist-AssetsController': {
        selectedCurrency: 'eur',
        customAssets: { [selectedAccount]: [assetId] },
        assetsInfo: { [assetId]: { symbol: token.symbol, decimals: token.decimals } },
      },
    });
    const permission = readPath(files, ['persist-PermissionController', 'subjects', site, 'permissions']);
    const [caveat] = recordsOf(readPath(permission, ['endowment:caip25', 'caveats']));
    // Compared exactly, so the site may neither lose its account nor gain access to the other one.
    expect(readPath(caveat?.[1], ['value', 'optionalScopes', 'eip155:1'])).toEqual({
      accounts: [`eip155:1:${addresses[1]}`],
    });
    expect(await diskFolder('older').names()).toEqual([]);
    expect(Object.keys(files)).not.toContain('migration-result');
  });

  // Interrupts the migration at its first change, then at its second, and so on, without clearing
  // the phone in between. Each attempt thus continues from what the one before has left, and the
  // final files must equal those of an undisturbed run.
  it('is migrated to the same result when every write fails once', async () => {
    // Fixed values, so that a random id or the time can't make the two runs differ.
    vi.spyOn(crypto, 'randomUUID').mockReturnValue('00000000-0000-4000-8000-000000000000');
    vi.spyOn(Date, 'now').mockReturnValue(1_800_000_000_000);
    await put(find());
    await bringStoredStateUpToDate();
    const undisturbed = await readFiles();
    await clearPhone();
    await put(find());
    let changeCount = 0;
    let failing = 0;
    // Both methods share one counter, so removals get their turn to fail as well. The error comes
    // before the real change, which leaves the file as it was.
    for (const method of ['write', 'remove'] as const) {
      const change = fileStorage[method] as (...values: string[]) => Promise<void>;
      vi.spyOn(fileStorage, method).mockImplementation(async (...values: string[]) => {
        if (changeCount++ === failing) throw new Error('No space left on device');
        await change(...values);
      });
    }
    const attempt = async () => {
      changeCount = 0;
      await bringStoredStateUpToDate();
    };
    // Ends with the first attempt that has no change left at the position `failing`, and so
    // completes.
    while (
      !(await attempt().then(
        () => true,
        () => false,
      ))
    )
      failing += 1;
    // Four or more attempts must have failed. Otherwise the loop would have tested hardly any
    // interruption.
    expect(failing).toBeGreaterThan(3);
    expect(await readFiles()).toEqual(undisturbed);
  });
});

it('keeps the favourite NFTs', async () => {
  await put(installs[1]!);
  await bringStoredStateUpToDate();
  const { address, tokenId } = storedInstallFacts.nft;
  expect(readPath(await readFiles(), ['persist-root', 'collectibles', 'favorites'])).toEqual({
    [addresses[1].toLowerCase()]: { '0x1': [{ address, tokenId }] },
  });
});

// Covers the cases in which an asset is left out. `untold` has no metadata and `unmeasured` no
// decimals, so neither gets an entry in assetsInfo, while 0 decimals count as known. `hiddenByOne`
// is ignored by the first account but held by the second; a preference applies to the asset for
// all accounts, so it stays visible. Of the multichain assets that the accounts hold, only the
// Stellar one becomes a custom asset.
it('migrates exactly the former token lists', async () => {
  const solana = (digit: number) => `solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp/token:${String(digit).repeat(44)}`;
  const [known, untold, hidden, hiddenByOne] = [solana(1), solana(2), solana(3), solana(4)] as const;
  const stellar = `stellar:pubnet/asset:USDC-G${'A'.repeat(55)}`;
  // An address of digits only is the same in lower case and with a checksum, so the expected ids
  // need no conversion.
  const erc20 = (byte: string) => ({ address: `0x${byte.repeat(20)}`, id: `eip155:1/erc20:0x${byte.repeat(20)}` });
  const [whole, unmeasured, ignored] = [erc20('56'), erc20('78'), erc20('90')] as const;
  const tell = (decimals: number) => ({ fungible: true, units: [{ symbol: 'USDC', decimals }] });
  const [owner] = addresses;
  const { files } = installs[3]!;
  await put({
    version: 138,
    files: {
      ...files,
      'persist-TokensController': JSON.stringify({
        allTokens: { '0x1': { [owner]: [{ ...whole, decimals: 0 }, unmeasured] } },
        allIgnoredTokens: { '0x1': { [owner]: [ignored.address] } },
      }),
      'persist-MultichainAssetsController': JSON.stringify({
        accountsAssets: { first: [known, untold, stellar], second: [hiddenByOne] },
        assetsMetadata: { [known]: tell(6), [hiddenByOne]: tell(0), [stellar]: tell(7) },
        allIgnoredAssets: { first: [hidden, hiddenByOne] },
      }),
    },
  });
  await bringStoredStateUpToDate();
  const assets = recordAt(await readFiles(), 'persist-AssetsController');
  expect(Object.values(assets?.customAssets ?? {})).toEqual([[whole.id, unmeasured.id], [stellar]]);
  expect(assets?.assetPreferences).toEqual({ [hidden]: { hidden: true }, [ignored.id]: { hidden: true } });
  expect(Object.keys(assets?.assetsInfo ?? {}).sort()).toEqual([whole.id, hiddenByOne, known, stellar].sort());
});

it('reads an install that stored each slice as a separate text', async () => {
  const { files, ...install } = installs[1]!;
  const root: Record<string, unknown> = JSON.parse(files['persist-root'] ?? '');
  const texts = Object.entries(root).map(([name, slice]) => [name, JSON.stringify(slice)]);
  // Even _persist becomes a text here. If it weren't parsed, the root would seem to have no
  // version and only its vault would be saved; `passwordSet` in the result shows that the other
  // slices came along.
  await put({ ...install, files: { 'persist-root': JSON.stringify(Object.fromEntries(texts)) } });
  await bringStoredStateUpToDate();
  expect(await readFiles()).toMatchObject({
    'persist-root': { _persist: { version: present }, user: { passwordSet: true } },
    'persist-KeyringController': { vault },
  });
});

it('keeps a refusal of analytics from the first version on', async () => {
  await put(installs[0]!);
  await bringStoredStateUpToDate();
  // The choice is looked up in KeyValueStorage, as it is not part of the files that readFiles
  // returns.
  expect(await KeyValueStorage.getItem(StorageKeyNames.METRICS_OPT_IN)).toBe(StorageKeyNames.DENIED);
});

// These cases end at different points. Without a root, or with a current or later version, there
// is nothing to migrate. A damaged root and one without a version go on to the search for a vault,
// which finds none in these texts and therefore writes nothing.
it.each([
  { name: 'a new install', files: {} },
  { name: 'a current one', files: { 'persist-root': `{"settings":{},"_persist":{"version":${present}}}` } },
  {
    name: 'a current one whose root is gone',
    files: { 'persist-AddressBookController': '{"addressBook":{"0x1":{}}}' },
  },
  { name: 'a current one whose root is damaged', files: { 'persist-root': '{"settings":' } },
  { name: 'one without a version', files: { 'persist-root': '{"settings":{}}' } },
  { name: 'one of a later version', files: { 'persist-root': `{"_persist":{"version":${present + 1}}}` } },
])('does not change $name', async ({ files }) => {
  await put({ version: present, files: files as Record<string, string> });
  // Watched only after put, whose own writes would count otherwise.
  const write = vi.spyOn(fileStorage, 'write');
  const remove = vi.spyOn(fileStorage, 'remove');
  await bringStoredStateUpToDate();
  expect([write, remove].map(({ mock }) => mock.calls.length)).toEqual([0, 0]);
});

it('migrates nothing while a file cannot be read', async () => {
  await put(installs[3]!);
  const read = fileStorage.read.bind(fileStorage);
  vi.spyOn(fileStorage, 'read').mockImplementation((name) =>
    name === 'persist-AddressBookController' ? Promise.reject(new Error('busy')) : read(name),
  );
  // The error names the controller whose file failed, not the cause "busy".
  await expect(bringStoredStateUpToDate()).rejects.toThrow('AddressBookController');
  // The files must be readable again for the check that the root still has version 138.
  vi.restoreAllMocks();
  expect(await readFiles()).toMatchObject({ 'persist-root': { _persist: { version: 138 } } });
});

// Replaces one value at a time and runs all steps on the result, whatever version the install had.
// Nothing catches errors here, so a step that throws fails the test.
it('never throws, keeps the vault and reports no personal data, whatever is missing or has the wrong type', async () => {
  const reports: string[] = [];
  vi.mocked(AppLogger.error).mockImplementation((error) => void reports.push(String(error)));
  const run = async (state: unknown) => {
    let migrated = state;
    for (const migration of migrations) migrated = await migration(migrated);
    return migrated;
  };
  const readRoot = ({ files, older }: StoredInstall) =>
    JSON.parse(files['persist-root'] ?? older?.['persist:root'] ?? '{}');
  // Each path gets one of these in turn: path 0 gets undefined, path 10 gets 7, since 10 % 8 is 2.
  const variants = [undefined, null, 7, 'text', [], [null], {}, { inner: null }];
  for (const install of installs.slice(0, 3)) {
    const { _persist, ...root } = readRoot(install);
    // The vault and its controller stay intact, but `engine` and `backgroundState` above them are
    // replaced too.
    const paths = listPaths(root, 5).filter((path) => !path.includes('KeyringController'));
    for (const [index, path] of paths.entries()) {
      const copy = structuredClone(root);
      setAt(copy, path, structuredClone(variants[index % variants.length]));
      const bg = recordAt(await run(copy), 'engine', 'backgroundState');
      if (!bg) continue;
      expect(readPath(bg, ['KeyringController', 'vault'])).toBe(vault);
      // An account record in any other form would prevent an unlock.
      for (const [id, account] of recordsOf(readPath(bg, ['AccountsController', 'internalAccounts', 'accounts']))) {
        const metadata = { name: expect.any(String), keyring: expect.any(Object) };
        expect(account).toMatchObject({ id, address: expect.any(String), options: expect.any(Object), metadata });
      }
    }
  }
  // Without any report, the search for secrets below would pass without having checked anything.
  expect(reports.length).toBeGreaterThan(0);
  // The start of the vault is enough to find a shortened copy. Addresses are sought without 0x and
  // regardless of case, to find them in other notations.
  const secrets = [vault.slice(0, 40), ...addresses.map((it) => it.slice(2)), storedInstallFacts.network.rpcUrl];
  const told = reports.filter((text) => secrets.some((secret) => text.toLowerCase().includes(secret.toLowerCase())));
  expect(told).toEqual([]);
});

/**
 * Lists parents as well as leaves: { a: { b: 1 } } gives [a] and [a, b], but with depth 1 only
 * [a].
 */
function listPaths(value: unknown, depth: number): string[][] {
  if (!isRecord(value) || depth === 0) return [];
  return Object.keys(value).flatMap((key) => [
    [key],
    ...listPaths(value[key], depth - 1).map((path) => [key, ...path]),
  ]);
}

/**
 * Sets the key even for undefined, so the property then exists without a value.
 */
function setAt(root: unknown, path: string[], value: unknown): void {
  const owner = recordAt(root, ...path.slice(0, -1));
  if (owner) owner[path.at(-1) ?? ''] = value;
}
