import { CardErrorType, CardProviderErrorCode, CardStatus, CardTransactionStatus } from '@nembra/card-controller';
import { type Hex, isSameAddress } from '@nembra/primitives';
import { type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import { type connectToChain, type controlWorld, type LocalWorld, testWallets } from 'local-world';
import { cardContracts, cardNetworks } from 'local-world/addresses';
import { erc20Abi, parseUnits } from 'viem';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { ReduxService } from '~/core/redux/ReduxService';
import { secureStorage } from '~/platform/secure-storage';
import type { RootState } from '~/store/types';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine } from '~/test/startEngine';

const owner = testWallets.funded.addresses[0];
const [usdc, usdt] = cardNetworks.tivra.tokens as [CardToken, CardToken];
const password = 'a long enough password';
type CardToken = (typeof cardNetworks)['tivra']['tokens'][number];

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let tivra: ReturnType<typeof connectToChain>;
let wallet: RunningWallet;
let count = 0;
// Imported once the local back ends have their address.
let card: typeof import('~/core/Card');
let selectors: typeof import('~/selectors/cardController');

beforeAll(async () => {
  ({
    world,
    control,
    chains: [tivra],
  } = await startAppWorld(59144));
  wallet = await startEngine();
  wallet.Engine.context.AccountTreeController.init();
  card = await import('~/core/Card');
  selectors = await import('~/selectors/cardController');
});
afterEach(async () => {
  await control.setScenario('baanx', 'normal');
  await cards().logout();
});
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world.stop();
});

const cards = () => wallet.Engine.context.CardController;

type Cardholder = {
  region?: 'us' | 'international';
  needsCode?: boolean;
  funded?: { address: Hex; amount: string; limit: string };
};

async function addCardholder({ region = 'international', ...given }: Cardholder = {}) {
  count += 1;
  const email = `cardholder-${count}@example.com`;
  await control.run('baanx', 'addCardholder', { email, password, region, ...given });
  return { email, country: region === 'us' ? 'US' : 'DE' };
}

async function submit(email: string, country = 'DE') {
  await cards().initiateAuth({ country });
  return cards().submitCredentials({ type: 'email_password', email, password });
}

async function signIn({ email, country }: { email: string; country: string }) {
  await submit(email, country);
  await cards().fetchCardHomeData({ force: true });
}

/** Sets a limit for a user who approves whatever the wallet shows. */
async function fund(amount: string, answer = (id: string): unknown => wallet.approve(id), from = usdc) {
  const token = selectors
    .selectCardFundingTokens(mirror())
    .find(({ address }) => isSameAddress(address, from.address))!;
  const saving = card.submitSpendingDelegation({ token, amount, owner, currency: token.symbol, network: 'tivra' });
  await Promise.race([saving, answerNext(answer)]);
  await saving;
  cards().invalidateFetch();
  await cards().fetchCardHomeData({ force: true });
}

async function answerNext(answer: (id: string) => unknown) {
  const find = () => wallet.Engine.context.TransactionController.state.transactions.find(isUnapproved);
  await vi.waitFor(() => expect(find()).toBeDefined(), 30_000);
  await answer(find()!.id);
}
const isUnapproved = ({ status }: TransactionMeta) => status === TransactionStatus.unapproved;

const mirror = (): RootState => {
  const { store } = ReduxService;
  return { ...store.getState(), engine: { backgroundState: { ...wallet.Engine.state } } } as RootState;
};

it('lets the card spend what was approved, to the smallest unit, and nothing while it is frozen', async () => {
  const { email, country } = await addCardholder();
  await tivra.mint({ token: usdc.address, to: owner, amount: parseUnits('100', usdc.decimals) });
  await signIn({ email, country });
  expect(cards().state.cardHomeData).toMatchObject({ fundingAssets: [], actions: [{ type: 'enable_card' }] });

  await fund('12.345678');
  expect(cards().state.cardHomeData?.primaryFundingAsset).toMatchObject({
    status: 'limited',
    spendingCap: '12.345678',
    spendableBalance: '12.345678',
    originalSpendingCap: '12.345678',
    delegationContract: cardContracts.global,
  });

  const buy = () =>
    control.run('baanx', 'purchase', { email, amount: '2.3', merchant: 'Café  Berlin', category: 'FOOD' });
  await buy();
  const cardId = cards().state.cardHomeData!.card!.id;
  await cards().freezeCard(cardId);
  await buy();
  await cards().fetchCardHomeData({ force: true });
  expect(cards().state.cardHomeData).toMatchObject({
    card: { status: CardStatus.FROZEN },
    primaryFundingAsset: { spendingCap: '10.045678' },
  });
  const { items } = await cards().listTransactions();
  expect(items.map(({ status, billingAmount, merchant }) => [status, billingAmount.value, merchant?.city])).toEqual([
    [CardTransactionStatus.Failed, '2.3', 'Berlin'],
    [CardTransactionStatus.Completed, '2.3', 'Berlin'],
  ]);
  const args = [owner] as const;
  expect(await tivra.readContract({ address: usdc.address, abi: erc20Abi, functionName: 'balanceOf', args })).toBe(
    parseUnits('97.7', usdc.decimals),
  );
});

it('reports an unreported approval to the issuer, and proves the address again when that took too long', async () => {
  await signIn(await addCardholder());
  await control.setScenario('baanx', 'failing', { only: '/post-approval' });
  await expect(fund('3')).rejects.toThrow();
  expect(cards().pendingFunding).toMatchObject({ owner, decimals: 6 });
  await control.setScenario('baanx', 'normal');
  await card.finishSpendingDelegation();
  await cards().fetchCardHomeData({ force: true });
  expect(cards().state.cardHomeData?.primaryFundingAsset?.spendingCap).toBe('3');
  expect(await card.finishSpendingDelegation()).toBeUndefined();

  await fund('4.000001', async (id) => {
    await control.run('baanx', 'endChallenges', {});
    await wallet.approve(id);
  });
  expect(cards().state.cardHomeData?.primaryFundingAsset?.spendingCap).toBe('4.000001');
});

it('changes nothing when the user refuses, or has typed an amount that the token cannot hold', async () => {
  await signIn(await addCardholder());
  const refuse = (id: string) => wallet.Engine.rejectPendingApproval(id, undefined);
  await expect(fund('8', refuse)).rejects.toMatchObject({ name: 'UserCancelledError' });
  for (const amount of ['', '.', '1.0000001', '1e3', '-1']) await expect(fund(amount)).rejects.toThrow();
  const [token] = selectors.selectCardFundingTokens(mirror());
  const request = { amount: '1', owner, currency: 'USDC', network: 'tivra' } as const;
  for (const [decimals, words] of [
    [undefined, 'Missing token configuration'],
    [18, 'other decimals'],
  ] as const) {
    await expect(card.submitSpendingDelegation({ ...request, token: { ...token!, decimals } })).rejects.toThrow(words);
  }
  expect(cards().pendingFunding).toBeUndefined();
  expect(cards().state.cardHomeData?.fundingAssets).toEqual([]);
});

it('asks for a code if the issuer does, and says whether the code or the password was wrong', async () => {
  const { email, country } = await addCardholder({ needsCode: true });
  const send = (change: object) => cards().submitCredentials({ type: 'email_password', email, password, ...change });
  await cards().initiateAuth({ country });
  await expect(send({ password: 'another' })).rejects.toMatchObject({
    code: CardProviderErrorCode.InvalidCredentials,
  });
  expect(await send({})).toEqual({ done: false, nextStep: { type: 'otp', destination: email } });
  await expect(send({ otpCode: '000000' })).rejects.toMatchObject({ code: CardProviderErrorCode.InvalidOtp });
  const otpCode = await control.run('baanx', 'readCode', { receiver: email });
  expect(await send({ otpCode })).toMatchObject({ done: true });
  expect(cards().state).toMatchObject({
    isAuthenticated: true,
    providerData: { baanx: { location: 'international' } },
  });
});

it('renews a session of the United States service without asking, until it is revoked', async () => {
  const { email, country } = await addCardholder({ region: 'us' });
  await signIn({ email, country });
  await control.run('baanx', 'expireSession', { email, isRevoked: false });
  expect(await cards().getCashbackWallet()).toMatchObject({ balance: '12.34' });
  await control.run('baanx', 'expireSession', { email, isRevoked: true });
  await expect(cards().getCashbackWallet()).rejects.toMatchObject({ code: CardProviderErrorCode.InvalidCredentials });
  expect(cards().state).toMatchObject({ isAuthenticated: false, cardHomeData: null });
});

it('keeps the known card while the issuer fails, and its tokens out of the state', async () => {
  await signIn(await addCardholder());
  const token = (await cards().getValidTokens())!.accessToken;
  expect(await secureStorage.read('card-session-baanx')).toContain(token);
  expect(JSON.stringify(wallet.Engine.state)).not.toContain(token);
  await control.setScenario('baanx', 'failing');
  await cards().fetchCardHomeData({ force: true });
  expect(cards().state).toMatchObject({ cardHomeDataStatus: 'error', cardHomeData: { card: { status: 'ACTIVE' } } });
  await cards().logout();
  expect(await secureStorage.has('card-session-baanx')).toBe(false);
});

it("knows that a card is frozen although the issuer's answer was lost", async () => {
  await signIn(await addCardholder());
  await control.setScenario('baanx', 'answer-lost', { only: '/v1/card/freeze' });
  await cards().freezeCard(cards().state.cardHomeData!.card!.id);
  expect(cards().state.cardHomeData?.card?.status).toBe(CardStatus.FROZEN);
});

it('shows a signed-out cardholder the data that can be read on chain', async () => {
  await addCardholder({ funded: { address: owner, amount: '1', limit: '7.5' } });
  await cards().fetchCardHomeData({ force: true });
  expect(cards().state.cardHomeData).toMatchObject({
    card: null,
    primaryFundingAsset: { symbol: 'USDC', spendingCap: '7.5', status: 'limited' },
    fundingAssets: [{ symbol: 'USDC' }, { symbol: 'USDT', status: 'inactive' }],
  });
  await cards().checkCardholderAccounts([`eip155:0:${owner}`], `${world.url}/accounts`);
  expect(cards().state.cardholderAccounts).toEqual([`eip155:0:${owner.toLowerCase()}`]);
});

it('ends a list of transactions that starts again after its last page', async () => {
  const { email, country } = await addCardholder({ funded: { address: owner, amount: '50', limit: '50' } });
  await signIn({ email, country });
  await control.run('baanx', 'wrapPages', {});
  for (let number = 1; number <= 12; number++) {
    await control.run('baanx', 'purchase', { email, amount: `1.${number}`, merchant: 'Shop', category: 'MISC' });
  }
  const amounts: string[] = [];
  let cursor: string | undefined;
  do {
    const { items, nextCursor } = await cards().listTransactions({ cursor });
    amounts.push(...items.map(({ billingAmount }) => billingAmount.value));
    cursor = nextCursor;
  } while (cursor && amounts.length < 100);
  expect(amounts.length).toBe(12);
});

it('leads a new user from the application to a card that pays', async () => {
  const email = 'new@example.com';
  const sdk = card.getCardSDK();
  expect(await cards().resolveProviderIdForCountry('CH')).toBeNull();
  await cards().setSelectedCountry('de');
  expect(cards().state).toMatchObject({ selectedCountry: 'de', activeProviderId: 'baanx' });

  const { contactVerificationId } = await sdk.emailVerificationSend({ email });
  const account = {
    email,
    password,
    contactVerificationId,
    countryOfResidence: 'DE',
    allowMarketing: true,
    allowSms: true,
  };
  await expect(sdk.emailVerificationVerify({ ...account, verificationCode: 'wrong' })).rejects.toMatchObject({
    type: CardErrorType.CONFLICT_ERROR,
    message: 'Invalid verification code',
  });
  const verificationCode = await control.run('baanx', 'readCode', { receiver: email });
  const verified = await sdk.emailVerificationVerify({ ...account, verificationCode });
  const onboardingId = verified.onboardingId!;
  expect(await submit(email)).toMatchObject({ onboardingRequired: { sessionId: onboardingId, phase: 'PHONE_NUMBER' } });

  const phone = { phoneCountryCode: '49', phoneNumber: '3012345', contactVerificationId };
  await sdk.phoneVerificationSend(phone);
  const code = await control.run('baanx', 'readCode', { receiver: '+493012345' });
  await sdk.phoneVerificationVerify({ ...phone, onboardingId, verificationCode: code });
  expect((await sdk.startUserVerification({ onboardingId })).sessionUrl).toContain(onboardingId);
  await control.run('baanx', 'decideIdentity', { email, isApproved: true });
  const person = { firstName: 'Grace', lastName: 'Hopper', dateOfBirth: '1990-12-09', countryOfNationality: 'DE' };
  await sdk.registerPersonalDetails({ onboardingId, ...person });
  await sdk.registerPhysicalAddress({ onboardingId, addressLine1: 'Torstraße 1', city: 'Berlin', zip: '10119' });
  expect(await sdk.getConsentSetByOnboardingId(onboardingId)).toBeNull();
  const { consentSetId } = await sdk.createOnboardingConsent({ onboardingId });
  await sdk.linkUserToConsent(consentSetId, { userId: onboardingId });

  await signIn({ email, country: 'DE' });
  expect(cards().state.cardHomeData).toMatchObject({ card: null, actions: [{ type: 'enable_card' }] });
  await tivra.mint({ token: usdc.address, to: owner, amount: parseUnits('9', usdc.decimals) });
  await fund('5');
  expect(cards().state.cardHomeData).toMatchObject({ card: { holderName: 'Grace Hopper', status: 'ACTIVE' } });
  await control.run('baanx', 'purchase', { email, amount: '5', merchant: 'Shop', category: 'MISC' });
  expect((await cards().listTransactions()).items).toMatchObject([{ status: CardTransactionStatus.Completed }]);
});

it('pays from the token that was put first', async () => {
  const { email, country } = await addCardholder();
  for (const { address, decimals } of [usdc, usdt]) {
    await tivra.mint({ token: address, to: owner, amount: parseUnits('9', decimals) });
  }
  await signIn({ email, country });
  await fund('5');
  await fund('5', undefined, usdt);
  const { fundingAssets } = cards().state.cardHomeData!;
  expect(fundingAssets.map(({ symbol }) => symbol)).toEqual(['USDC', 'USDT']);
  await cards().updateAssetPriority(fundingAssets[1]!, fundingAssets);
  await control.run('baanx', 'purchase', { email, amount: '2', merchant: 'Shop', category: 'MISC' });
  cards().invalidateFetch();
  await cards().fetchCardHomeData({ force: true });
  expect(cards().state.cardHomeData).toMatchObject({
    primaryFundingAsset: { symbol: 'USDT', spendingCap: '3' },
    fundingAssets: [{ symbol: 'USDT' }, { symbol: 'USDC', spendingCap: '5' }],
  });
});

it("ignores an application's late answers once the wallet has been replaced", async () => {
  const asking = card.getCardSDK().emailVerificationSend({ email: 'former@example.com' });
  const asked = expect(asking).rejects.toThrow('forgotten');
  const kept = card.keepOnboardingProgress({ onboardingId: 'former' });
  await cards().resetAll();
  await Promise.all([asked, kept]);
  expect(await card.readOnboardingProgress()).toEqual({});
});

/** Every request of an application without a session fails with a text that a screen can show. */
it.each([
  ['failing', CardErrorType.SERVER_ERROR, 'Failed to get registration settings'],
  ['down', CardErrorType.NETWORK_ERROR, 'Network error. Please check your connection.'],
  ['wrong', CardErrorType.UNKNOWN_ERROR, 'Failed to get registration settings'],
] as const)('says what is the matter with an issuer that is %s', async (scenario, type, message) => {
  await control.setScenario('baanx', scenario);
  const failure = await card
    .getCardSDK()
    .getRegistrationSettings()
    .catch((error) => error);
  expect(failure).toMatchObject({ type, message: expect.stringContaining(message) });
});
