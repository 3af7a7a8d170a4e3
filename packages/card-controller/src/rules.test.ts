import { stopClock } from '@nembra/test-kit';
import { toHex } from 'viem';
import { describe, expect, it } from 'vitest';
import { getApprovalLogs } from './approvalLogs';
import { buildActions, buildAlerts, type CardUser, mapAccountStatus } from './baanx/account';
import { BaanxProvider, type BaanxProviderOptions } from './baanx/BaanxProvider';
import type { BaanxService } from './baanx/BaanxService';
import { buildDelegationMessage, buildFundingOptions, validateDelegationSettings } from './baanx/delegation';
import { generatePKCEPair } from './baanx/signIn';
import { listTransactions } from './baanx/transactions';
import { CardApiError } from './errors';
import { isCardContract, isKnownApproval, isKnownCardToken } from './flags';
import { UNLIMITED_SPENDING_AMOUNT } from './fundingStatus';
import { buildDelegationTokenList, sortCardFundingTokens, toCardFundingToken } from './fundingTokens';
import { deriveNextImmersveAction, readSpendingPrerequisites } from './immersve/nextAction';
import { requireOwnSignIn } from './immersve/signIn';
import { minorUnitsToDecimal } from './minorUnits';
import { type CardNode, NodeRefusal } from './node';
import { pickPrimaryAsset, reorderAssets } from './orderAssets';
import { type CardDelegationSettings, type CardDetails, CardStatus, CardType, type FundingAsset } from './records';
import { buildCardResidencyRegion, isCardResidencyInBlockedRegions } from './residency';
import { decodeCardCursor, encodeCardCursor } from './transactionCursor';

const owner = '0x58A57ed9d8d624cBD12e2C467D34787555bB1b25';
const asset = (change: Partial<FundingAsset> = {}): FundingAsset => ({
  symbol: 'USDC',
  name: 'USD Coin',
  address: '0x176211869cA2b568f2A7D4EE941E073a821EE1ff',
  walletAddress: owner,
  decimals: 6,
  chainId: 'eip155:59144',
  spendableBalance: '5',
  spendingCap: '5',
  priority: 1,
  status: 'limited',
  ...change,
});
const card = (status: CardStatus): CardDetails => ({
  id: '1',
  status,
  type: CardType.VIRTUAL,
  lastFour: '',
  holderName: '',
  isFreezable: true,
});
const account = (verificationStatus: string) => ({
  verificationStatus,
  provisioningEligible: false,
  holderName: null,
  shippingAddress: null,
  countryOfResidence: null,
  usState: null,
  createdAt: null,
});

it('generates the PKCE pair of RFC 7636, appendix B', () => {
  expect(generatePKCEPair('dBjftJeZ4CVP-mB92K27uhbUJU1p1r_wW1gFWFOEjXk').codeChallenge).toBe(
    'E9Melhoa2OwvFrEMTJguCHaoeK1t8URWbuGJSstw-cM',
  );
});

it('builds the ownership proof exactly as the issuer compares it', () => {
  stopClock();
  const request = { address: owner.toLowerCase(), nonce: 'n0nce' };
  const evm = buildDelegationMessage({ ...request, network: 'base', caipChainId: 'eip155:8453' }, 'app.example');
  const [issued = '', expires = ''] = evm
    .split('\n')
    .slice(-2)
    .map((line) => line.slice(line.indexOf(': ') + 2));
  expect(evm.split('\n').slice(0, 9)).toEqual([
    'app.example wants you to sign in with your Ethereum account:',
    owner,
    '',
    'Prove address ownership',
    '',
    'URI: https://app.example',
    'Version: 1',
    'Chain ID: 8453',
    'Nonce: n0nce',
  ]);
  expect(Date.parse(expires) - Date.parse(issued)).toBe(120_000);
  expect(issued).toMatch(/\.\d{3}Z$/);
  const solana = buildDelegationMessage({ ...request, network: 'solana' }, 'app.example');
  expect(solana).toContain('Chain ID: 1\n');
  expect(solana).not.toContain('Expiration');
});

it('signs nothing for one issuer that another would accept', () => {
  const request = { address: owner, network: 'base', nonce: 'n0nce' };
  const added = { ...request, nonce: 'n0nce\n\nI owe the bearer all that I have.' };
  expect(() => buildDelegationMessage(added, 'app.example')).toThrow('single word');
  const encoded = { ...request, nonce: 'bjBuY2U+Pw==' };
  expect(buildDelegationMessage(encoded, 'app.example')).toContain('bjBuY2U+Pw==');

  const site = { address: owner, sites: ['https://app.example'] };
  const signIn = buildDelegationMessage(request, 'app.example').replace('Prove address ownership', 'Open your card');
  expect(() => requireOwnSignIn(signIn, site)).not.toThrow();
  // Another person could use this signature to have the owner's address pay for their card.
  expect(() => requireOwnSignIn(buildDelegationMessage(request, 'app.example'), site)).toThrow('not a sign-in');
});

it.each([
  ['1250', 'USD', '12.5'],
  ['100', 'usd', '1'],
  ['-5', 'USD', '-0.05'],
  ['1234', 'KWD', '1.234'],
  ['0500', 'JPY', '500'],
  ['', 'USD', '0'],
])('%s of the smallest units of %s are %s', (amount, currency, decimal) => {
  expect(minorUnitsToDecimal(amount, currency)).toBe(decimal);
});

it('reads a page cursor only for the issuer that created it', () => {
  const cursor = encodeCardCursor('baanx', { pg: 2, i: ['ü'] });
  expect(decodeCardCursor(cursor, 'baanx')).toEqual({ pg: 2, i: ['ü'] });
  for (const other of [
    decodeCardCursor(cursor, 'immersve'),
    decodeCardCursor('{}', 'baanx'),
    decodeCardCursor('', 'baanx'),
  ]) {
    expect(other).toBeNull();
  }
});

it('lists the other purchases when one has an unreadable time', async () => {
  const bought = { amountInTransactionCurrency: '1', transactionCurrency: 'USD' };
  const entries = [
    { ...bought, id: 'odd', dateTime: 'soon' },
    { ...bought, id: 'right', dateTime: '2026-12-28T07:00:00.000Z' },
  ];
  const service = { requestAs: async () => entries } as unknown as BaanxService;
  const { items } = await listTransactions(service, {}, { accessToken: '', accessTokenExpiresAt: 0, location: 'us' });
  expect(items.map(({ id }) => id)).toEqual(['right']);
});

it('puts a chosen asset first, ignoring the case of its address, and pays from the first one with a balance', () => {
  const base = { chainId: 'eip155:8453' as const, priority: 3 };
  const assets = [asset({ symbol: 'USDT', ...base }), asset({ ...base, spendableBalance: '' }), asset()];
  const ordered = reorderAssets({ ...asset(base), walletAddress: owner.toLowerCase() }, assets);
  expect(ordered.map(({ symbol, chainId, priority }) => [symbol, chainId, priority])).toEqual([
    ['USDC', 'eip155:8453', 1],
    ['USDT', 'eip155:8453', 2],
    ['USDC', 'eip155:59144', 3],
  ]);
  expect(pickPrimaryAsset(ordered)?.symbol).toBe('USDT');
});

it.each([
  ['the home address', {}, { line1: '1 Main St', city: 'Austin', state: 'TX', postalCode: '73301' }],
  ['the home address if the mailing address is incomplete', { mailingZip: '75001' }, { line1: '1 Main St' }],
  [
    'the mailing address',
    { mailingAddressLine1: 'PO Box 1', mailingCity: 'Dallas', mailingZip: '75001' },
    { line1: 'PO Box 1', city: 'Dallas', postalCode: '75001', country: 'US' },
  ],
])('shows before an order that the card is sent to %s', (_name, mailing, address) => {
  const home = { addressLine1: '1 Main St', city: 'Austin', usState: 'TX', zip: '73301', countryOfResidence: 'US' };
  expect(mapAccountStatus({ ...home, ...mailing } as CardUser, null).shippingAddress).toMatchObject(address);
});

describe("alerts and actions of the card's home", () => {
  const limited = (spendingCap: string) => asset({ spendingCap, originalSpendingCap: '100' });

  it.each([
    ['a limit of which 80 % are used', limited('20'), CardStatus.ACTIVE, ['close_to_spending_limit']],
    ['a limit of which less is used', limited('21'), CardStatus.ACTIVE, []],
    ['a frozen card', limited('20'), CardStatus.FROZEN, []],
  ])('with %s', (_name, primary, status, types) => {
    expect(buildAlerts(primary, card(status), account('VERIFIED')).map(({ type }) => type)).toEqual(types);
  });

  it.each([
    ['nothing yet', null, null, 'enable_card'],
    ['a card on its way', asset(), null, undefined],
    ['a card that may spend nothing', asset({ status: 'inactive' }), CardStatus.ACTIVE, 'enable_card'],
    ['a card that can pay', asset(), CardStatus.ACTIVE, 'add_funds'],
    ['a blocked card', asset(), CardStatus.BLOCKED, undefined],
  ])('a verified user with %s', (_name, primary, status, type) => {
    expect(buildActions(primary, status && card(status), account('VERIFIED'))[0]?.type).toBe(type);
  });
});

describe("the issuer's approval settings", () => {
  const token = { address: asset().address, symbol: 'USDC', decimals: 6 };
  const entry = {
    network: 'Base',
    chainId: 8453,
    delegationContract: owner,
    environment: 'test',
    tokens: { usdc: token },
  };
  const settings = validateDelegationSettings({
    networks: [entry, { ...entry, network: 'base' }, { network: 'moon' }],
  });

  it('are refused if a required value is invalid, ignoring the case of the network', () => {
    const odd = { ...entry, tokens: { usdc: { ...token, decimals: '6' } } };
    expect(() => validateDelegationSettings({ networks: [odd] })).toThrow('usdc token is missing or invalid');
    expect(() => validateDelegationSettings({ networks: [{ network: 'BASE' }] })).toThrow('missing chainId');
    expect(() => validateDelegationSettings({ networks: {} })).toThrow('networks array is missing');
    const solana = { ...entry, network: 'Solana', chainId: undefined };
    expect(validateDelegationSettings({ networks: [entry, solana] }).networks).toHaveLength(2);
  });

  it("offers each token once, with the address to approve on the issuer's test system", () => {
    expect(buildFundingOptions(settings)).toMatchObject([
      { chainId: 'eip155:8453', stagingTokenAddress: token.address, delegationContract: owner },
    ]);
    const list = (symbols: string[], given: CardDelegationSettings | null = settings) =>
      buildDelegationTokenList({
        delegationSettings: given,
        getSupportedTokens: () => symbols.map((symbol) => ({ symbol, address: '0x1' })),
        enforceSupportList: true,
      });
    expect([list(['usdc']).length, list(['USDT']).length, list(['usdc'], null).length]).toEqual([1, 0, 0]);
  });
});

it('sorts tokens by spending order, those without a place last', () => {
  const tokens = [
    asset({ symbol: 'A', priority: 0, status: 'inactive' }),
    asset({ symbol: 'B', priority: 0, spendingCap: UNLIMITED_SPENDING_AMOUNT, status: 'active' }),
    asset({ symbol: 'C', priority: 2 }),
    asset({ symbol: 'D', priority: 1 }),
  ].map((one) => toCardFundingToken(one));
  expect(sortCardFundingTokens(tokens).map(({ symbol }) => symbol)).toEqual(['D', 'C', 'B', 'A']);
});

it.each([
  ['us', 'ny', ['us'], true],
  ['US', 'NY', ['US-CA'], false],
  ['de', 'ny', ['DE'], true],
  [null, 'NY', ['US'], false],
  ['US', 'NY', [], false],
])('a user from %s %s is blocked by %s: %s', (country, state, blocked, isBlocked) => {
  expect(isCardResidencyInBlockedRegions(buildCardResidencyRegion(country, state), blocked)).toBe(isBlocked);
});

it('keeps keys, user input and application ids out of errors', () => {
  const path = '/v1/auth/register/status/8c6f5a4e-1b2c-4d3e-8f90-a1b2c3d4e5f6?client_secret=hidden';
  const error = new CardApiError(400, path, '{"message":"ada@example.com is taken","errorCode":"TAKEN"}');
  expect(error.message).toBe('/v1/auth/register/status/… failed with status 400');
  expect(JSON.stringify(error)).not.toContain('ada@');
  expect([error.errorCode, error.responseBody.includes('ada@')]).toEqual(['TAKEN', true]);
});

const need = (actionType: string, params = {}) => ({ status: 'action-required', actionType, params });
it.each([
  [[need('follow_kyc_url'), need('submit_contact_email')], { type: 'contact', needsEmail: true, needsPhone: false }],
  [
    [need('smart_contract_write'), need('follow_kyc_url', { kycUrl: 'k', ctaHint: 'h' })],
    { type: 'kyc', url: 'k', ctaHint: 'h' },
  ],
  [[{ status: 'ok' }, { status: 'kyc_check_failed', params: { kycUrl: 'k' } }], { type: 'rejected', retryUrl: 'k' }],
  [[{ status: 'ok' }, { status: 'in-review' }], { type: 'pending' }],
  [[{ status: 'ok' }], { type: 'active' }],
])('finds the next thing to do for %j', (prerequisites, action) => {
  expect(deriveNextImmersveAction(readSpendingPrerequisites({ prerequisites }))).toEqual(action);
});

it('does not read an answer without prerequisites as "all are met"', () => {
  for (const answer of [undefined, {}, { prerequisites: [{}] }]) {
    expect(() => readSpendingPrerequisites(answer)).toThrow();
  }
});

it('finds a recent approval with a node that limits its block range', async () => {
  const newest = 5_000_000;
  const data = `0x${'7'.padStart(64, '0')}`;
  const node: CardNode = async (method, [filter]) => {
    if (method === 'eth_blockNumber') return toHex(newest);
    const { fromBlock } = filter as { fromBlock: `0x${string}` };
    if (newest - Number(fromBlock) > 10_000) throw new NodeRefusal('The range is too large');
    return [{ data, blockNumber: toHex(newest - 5), logIndex: '0x0' }];
  };
  expect(await getApprovalLogs(node, { owner, tokens: [owner], spenders: [owner] })).toEqual([
    { token: owner, value: 7n },
  ]);
});

it("checks token and spender against the product's own list, not the issuer's", () => {
  const [known, stranger] = [`0x${'1'.repeat(40)}`, `0x${'2'.repeat(40)}`] as const;
  const { address: token } = asset();
  const chainId = 'eip155:59144';
  const tokens = [{ address: token, enabled: false }];
  const flag = {
    chains: { [chainId]: { tokens, tuzoConnectAddresses: { global: known } }, 'eip155:8453': { tokens } },
  };
  const ask = (change: object) =>
    isKnownApproval(flag, {
      chainId,
      spender: known.toUpperCase().replace('0X', '0x'),
      token,
      isStaging: false,
      ...change,
    });
  expect(ask({})).toBe(true);
  expect(ask({ spender: stranger })).toBe(false);
  expect(ask({ token: stranger })).toBe(false);
  expect(ask({ chainId: 'eip155:8453' })).toBe(false);
  expect(ask({ spender: stranger, isStaging: true })).toBe(false);
  expect(ask({ spender: stranger, isStaging: true, token: stranger })).toBe(true);
});

it('knows the contracts of both cards, each on its own chains', () => {
  const [collector, spenderAddress] = [`0x${'a'.repeat(40)}`, `0x${'b'.repeat(40)}`];
  const flag = {
    chains: { 'eip155:59144': { tuzoConnectAddresses: { global: collector } } },
    immersve: { spenderAddress },
  } as const;
  const listChains = (address: string) =>
    ([1, 8453, 59144] as const).filter((chain) => isCardContract(flag, { caipChainId: `eip155:${chain}`, address }));
  expect(listChains(collector)).toEqual([59144]);
  expect(listChains(spenderAddress)).toEqual([8453]);
});

it.each([
  { name: 'of the flag', address: asset().address.toLowerCase(), chain: 59144, isKnown: true },
  { name: 'of the flag, on another chain', address: asset().address, chain: 1, isKnown: false },
  { name: "that only the issuer names 'USDC'", address: `0x${'2'.repeat(40)}`, chain: 59144, isKnown: false },
  {
    name: 'of the other issuer',
    address: '0x833589fcd6edb6e08f4c7c32d4f71b54bda02913',
    chain: 8453,
    isKnown: true,
  },
])('a token $name may be bought for the card: $isKnown', ({ address, chain, isKnown }) => {
  const flag = { chains: { 'eip155:59144': { tokens: [{ address: asset().address }] } } };
  expect(isKnownCardToken(flag, { address, caipChainId: `eip155:${chain}` })).toBe(isKnown);
});

it.each([
  { fee: '0.25', isUsable: true },
  { fee: '-5', isUsable: false },
  { fee: 'free', isUsable: false },
])('takes a withdrawal fee of $fee: $isUsable', async ({ fee, isUsable }) => {
  const service = { requestAs: async () => ({ fee }) } as unknown as BaanxService;
  const provider = new BaanxProvider({ service } as BaanxProviderOptions);
  const tokens = { accessToken: '', accessTokenExpiresAt: 0, location: 'us' } as const;
  const terms = await provider.getCashbackWithdrawEstimation(tokens).catch(() => undefined);
  expect(terms?.fee).toBe(isUsable ? fee : undefined);
});

it('serves a country that is listed beside a malformed one', async () => {
  const countries = [{ iso3166alpha2: null }, { iso3166alpha2: 'DE' }];
  const service = { request: async () => ({ countries }) } as unknown as BaanxService;
  const provider = new BaanxProvider({ service } as BaanxProviderOptions);
  expect(await provider.servesCountry('de')).toBe(true);
});
