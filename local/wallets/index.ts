export { createStoredInstalls, type StoredInstall, type StoredWallet, storedInstallFacts } from './storedInstalls';

/**
 * Wallets for runs and tests. Their recovery phrases are public examples: money sent to them on a real network is
 * lost.
 */
export const testWallets = {
  /** A new wallet without balances. */
  new: {
    recoveryPhrase: 'letter advice cage absurd amount doctor acoustic avoid letter advice cage above',
    password: 'new-wallet-password',
    addresses: ['0x3061750d3dF69ef7B8d4407CB7f3F879Fd9d2398'],
    solana: 'DeFBNaVhnpKkv1mG6vhCwQe3QzrGwMe1V5ust48PMQ9i',
    bitcoin: 'bc1q4f2e4sm7w094l7t6w6vtgynjw7q3987lgx9ssj',
    tron: 'TBke9PQ4W98MV6SN6Xs8mMedDTwfXge3jh',
    stellar: 'GBBWHEZC4L5ATI7RHDC7QEY5MMY7Z7BJUNA5VEI67GLGZQLBR3HJPKQI',
  },
  /** One account with coins on every chain, and tokens on Ethereum, Solana, Tron and Stellar. */
  funded: {
    recoveryPhrase: 'legal winner thank year wave sausage worth useful legal winner thank yellow',
    password: 'funded-wallet-password',
    addresses: ['0x58A57ed9d8d624cBD12e2C467D34787555bB1b25'],
    solana: 'BLeUXTx9thHGT7VJUtF9vHEmfMDgW1nnKZ9UVer2CoLX',
    bitcoin: 'bc1qgkju4yvvtuz0s8vqn837q396jezu2h8ex7gk98',
    tron: 'TUJ2YbSDGtCqzRz7quPQidRCMC98jDAPXc',
    stellar: 'GAFOIIMIXWLSN66RYL32JHCI7AMKWZ3TYYSZTOXSTLPHJWPMZDERMXUO',
  },
  /** Twenty accounts with coins on every chain. */
  manyAccounts: {
    recoveryPhrase: 'test test test test test test test test test test test junk',
    password: 'many-accounts-password',
    addresses: [
      '0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266',
      '0x70997970C51812dc3A010C7d01b50e0d17dc79C8',
      '0x3C44CdDdB6a900fa2b585dd299e03d12FA4293BC',
      '0x90F79bf6EB2c4f870365E785982E1f101E93b906',
      '0x15d34AAf54267DB7D7c367839AAf71A00a2C6A65',
      '0x9965507D1a55bcC2695C58ba16FB37d819B0A4dc',
      '0x976EA74026E726554dB657fA54763abd0C3a0aa9',
      '0x14dC79964da2C08b23698B3D3cc7Ca32193d9955',
      '0x23618e81E3f5cdF7f54C3d65f7FBc0aBf5B21E8f',
      '0xa0Ee7A142d267C1f36714E4a8F75612F20a79720',
      '0xBcd4042DE499D14e55001CcbB24a551F3b954096',
      '0x71bE63f3384f5fb98995898A86B02Fb2426c5788',
      '0xFABB0ac9d68B0B445fB7357272Ff202C5651694a',
      '0x1CBd3b2770909D4e10f157cABC84C7264073C9Ec',
      '0xdF3e18d64BC6A983f673Ab319CCaE4f1a57C7097',
      '0xcd3B766CCDd6AE721141F452C550Ca635964ce71',
      '0x2546BcD3c84621e976D8185a91A922aE77ECEc30',
      '0xbDA5747bFD65F08deb54cb465eB87D40e51B197E',
      '0xdD2FD4581271e230360230F9337D5c0430Bf44C0',
      '0x8626f6940E2eb28930eFb4CeF49B2d1F2C9C1199',
    ],
  },
  /** A wallet without balances that the screening service blocks. */
  blocked: {
    recoveryPhrase: 'abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon about',
    password: 'blocked-wallet-password',
    addresses: ['0x9858EfFD232B4033E47d90003D41EC34EcaEda94'],
    solana: 'HAgk14JpMQLgt6rVgv7cBQFJWFto5Dqxi472uT3DKpqk',
    bitcoin: 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu',
    tron: 'TUEZSdKsoDHQMeZwihtdoBiN46zxhGWYdH',
    stellar: 'GB3JDWCQJCWMJ3IILWIGDTQJJC5567PGVEVXSCVPEQOTDN64VJBDQBYX',
  },
} as const satisfies Record<string, TestWallet>;

/** `addresses` are the accounts under m/44'/60'/0'/0, by index. */
export type TestWallet = {
  recoveryPhrase: string;
  password: string;
  addresses: readonly `0x${string}`[];
  /** Its first address on Solana. */
  solana?: string;
  bitcoin?: string;
  tron?: string;
  stellar?: string;
};
