/*
 * Builds complete account objects from a few changes, so that a test names only what matters to
 * it. The ready-made accounts are created once when the module loads and are shared by its
 * importers, so a test that changes one in place changes it for the others in the same run.
 */
import {
  EthAccountType,
  EthMethod,
  EthScope,
  type InternalAccount,
  SolAccountType,
  SolScope,
  XlmAccountType,
  XlmScope,
} from '@nembra/primitives';

/** The recovery phrase of the local chain's funded accounts. It is public: use it only in tests. */
export const TEST_MNEMONIC = 'test test test test test test test test test test test junk';

/** The id of the HD keyring with the phrase. */
export const TEST_ENTROPY_SOURCE = '01JSAMPLE0000000000000HDKR';

/**
 * The position is the last number of the derivation path, so the order must stay. Index 1 gives
 * the path m/44'/60'/0'/0/1, the group index 1 and the name "Account 2".
 */
const EVM_ADDRESSES = [
  '0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266',
  '0x70997970C51812dc3A010C7d01b50e0d17dc79C8',
  '0x3C44CdDdB6a900fa2b585dd299e03d12FA4293BC',
] as const;

/** The first EVM accounts of the test phrase, as the wallet stores them. */
export const [sampleAccount, secondSampleAccount, thirdSampleAccount] = EVM_ADDRESSES.map((address, groupIndex) =>
  createSampleAccount({
    id: `0000000${groupIndex}-1111-4111-8111-111111111111`,
    address,
    options: {
      entropySource: TEST_ENTROPY_SOURCE,
      derivationPath: `m/44'/60'/0'/0/${groupIndex}`,
      groupIndex,
      entropy: {
        type: 'mnemonic',
        id: TEST_ENTROPY_SOURCE,
        derivationPath: `m/44'/60'/0'/0/${groupIndex}`,
        groupIndex,
      },
    },
    metadata: { name: `Account ${groupIndex + 1}` },
  }),
) as [InternalAccount, InternalAccount, InternalAccount];

/**
 * Without entropy options the keyring type would be "Simple Key Pair"; the given metadata replaces
 * it.
 */
export const sampleSolanaAccount = createSampleAccount({
  id: '00000000-2222-4222-8222-222222222222',
  type: SolAccountType.DataAccount,
  address: '7EcDhSYGxXyscszYEp35KHN8vvw3svAuLKTzXwCFLtV',
  scopes: [SolScope.Mainnet],
  methods: ['signMessage', 'signTransaction'],
  metadata: { name: 'Solana 1', keyring: { type: 'moxel' } },
});

export const sampleStellarAccount = createSampleAccount({
  id: '00000000-3333-4333-8333-333333333333',
  type: XlmAccountType.Account,
  address: 'GAAZI4TCR3TY5OJHCTJC2A4QSY6CJWJH5IAJTGKIN2ER7LBNVKOCCWN7',
  scopes: [XlmScope.Pubnet],
  methods: ['signMessage', 'signTransaction'],
  metadata: { name: 'Stellar 1', keyring: { type: 'moxel' } },
});

/** Creates a plain imported EVM account with the given changes. */
export function createSampleAccount({
  metadata,
  ...account
}: Partial<Omit<InternalAccount, 'metadata'>> & {
  metadata?: Partial<InternalAccount['metadata']>;
} = {}): InternalAccount {
  // Changes are spread after the defaults, so they win, but only at the top level: a given
  // `keyring` or `options` replaces the whole object. Metadata is merged separately, so that a
  // test can give just a name and keep the other defaults. The keyring type follows from
  // `options.entropy`, unless the metadata names one.
  return {
    id: '00000000-0000-4000-8000-000000000000',
    type: EthAccountType.Eoa,
    address: '0x90F79bf6EB2c4f870365E785982E1f101E93b906',
    scopes: [EthScope.Eoa],
    options: {},
    methods: [
      EthMethod.PersonalSign,
      EthMethod.Sign,
      EthMethod.SignTransaction,
      EthMethod.SignTypedDataV1,
      EthMethod.SignTypedDataV3,
      EthMethod.SignTypedDataV4,
    ],
    ...account,
    metadata: {
      name: 'Imported 1',
      importTime: 1_700_000_000_000,
      lastSelected: 0,
      keyring: { type: account.options?.entropy ? 'HD Key Tree' : 'Simple Key Pair' },
      ...metadata,
    },
  };
}
