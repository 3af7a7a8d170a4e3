import {
  CardProviderErrorCode,
  CardStatus,
  CardTransactionStatus,
  deriveNextImmersveAction,
  type NextImmersveAction,
  readSpendingPrerequisites,
  resolveImmersveFundingSourceId,
} from '@nembra/card-controller';
import { TransactionStatus } from '@nembra/transaction-controller';
import { type connectToChain, type controlWorld, type LocalWorld, testWallets } from 'local-world';
import { baseDollar, cardContracts } from 'local-world/addresses';
import { erc20Abi, parseUnits } from 'viem';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { secureStorage } from '~/platform/secure-storage';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine } from '~/test/startEngine';

const owner = testWallets.funded.addresses[0];
const network = 'base-mainnet';

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let base: ReturnType<typeof connectToChain>;
let wallet: RunningWallet;
// Imported once the local back ends have their address.
let card: typeof import('~/core/Card');

beforeAll(async () => {
  ({
    world,
    control,
    chains: [base],
  } = await startAppWorld(8453));
  wallet = await startEngine();
  wallet.Engine.context.AccountTreeController.init();
  card = await import('~/core/Card');
});
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world.stop();
});

const cards = () => wallet.Engine.context.CardController;
const signIn = () => card.signInWithAccount({ country: 'AU', address: owner });

async function readNextAction(): Promise<NextImmersveAction> {
  const id = await resolveImmersveFundingSourceId({}, cards());
  const options = { kycRedirectUrl: 'https://link.vornel.example/card', kycRegion: 'AU' };
  return deriveNextImmersveAction(readSpendingPrerequisites(await cards().getSpendingPrerequisites(id, options)));
}

async function approve(write: Readonly<Record<string, unknown>>, amount: string) {
  let isOver = false;
  const saving = card.approveImmersveFunding({ write, network, owner, amount }).finally(() => {
    isOver = true;
  });
  const answering = vi
    .waitFor(() => {
      // Stop when the call is over, or this loop would approve the next test's transaction.
      if (isOver) return undefined;
      const { transactions } = wallet.Engine.context.TransactionController.state;
      const asked = transactions.find(({ status }) => status === TransactionStatus.unapproved);
      if (!asked) throw new Error('Nothing is asked');
      return asked.id;
    }, 30_000)
    .then((id) => (id ? wallet.approve(id) : undefined));
  await Promise.race([saving, answering]);
  await saving;
}

const readAllowance = () =>
  base.readContract({
    address: baseDollar.address,
    abi: erc20Abi,
    functionName: 'allowance',
    args: [owner, cardContracts.immersve],
  });

it('signs no text that signs in to another site', async () => {
  await cards().setSelectedCountry('AU');
  await control.setScenario('immersve', 'hostile-sign-in');
  const sign = vi.spyOn(wallet.Engine.context.KeyringController, 'signPersonalMessage');
  await expect(signIn()).rejects.toThrow('not a sign-in');
  expect(sign).not.toHaveBeenCalled();
  await control.setScenario('immersve', 'normal');
});

it('leads a new user from the application to a card that pays', async () => {
  await cards().setSelectedCountry('AU');
  expect(cards().state.activeProviderId).toBe('immersve');
  expect(await signIn()).toMatchObject({ done: true });
  expect(await readNextAction()).toEqual({ type: 'contact', needsEmail: true, needsPhone: true });
  await cards().patchContactDetails({ email: 'ada@example.com', phone: '+61412345678' });
  expect(await readNextAction()).toMatchObject({ type: 'kyc', url: expect.stringContaining('papers') });
  await control.run('immersve', 'decideIdentity', { address: owner, isApproved: false });
  await cards().setExpectedSpend('500');

  await control.setScenario('immersve', 'hostile');
  const trap = await readNextAction();
  if (trap.type !== 'funding') throw new Error(`Expected a contract call, not ${trap.type}`);
  await expect(approve(trap.write, '20')).rejects.toThrow('something else');
  await control.setScenario('immersve', 'normal');

  const funding = await readNextAction();
  if (funding.type !== 'funding') throw new Error(`Expected a contract call, not ${funding.type}`);
  await base.mint({ token: baseDollar.address, to: owner, amount: parseUnits('50', 6) });
  await approve(funding.write, '20.000001');
  expect(await readAllowance()).toBe(20_000_001n);

  expect(await readNextAction()).toMatchObject({ type: 'rejected', retryUrl: expect.stringContaining('papers') });
  await control.run('immersve', 'decideIdentity', { address: owner, isApproved: true });
  expect(await readNextAction()).toEqual({ type: 'active' });
  const { id } = await cards().createCard({ fundingSourceId: await resolveImmersveFundingSourceId({}, cards()) });

  const buy = () => control.run('immersve', 'purchase', { address: owner, amount: '12.5', merchant: 'Kiosk' });
  await buy();
  await cards().freezeCard(id);
  await buy();
  cards().invalidateFetch();
  await cards().fetchCardHomeData({ force: true });
  expect(cards().state.cardHomeData).toMatchObject({
    card: { status: CardStatus.FROZEN },
    primaryFundingAsset: { spendingCap: '7.500001', spendableBalance: '7.500001', status: 'limited' },
  });
  const { items } = await cards().listTransactions();
  expect(items.map(({ status, billingAmount }) => [status, billingAmount.value])).toEqual([
    [CardTransactionStatus.Failed, '12.5'],
    [CardTransactionStatus.Completed, '12.5'],
  ]);
  expect(await cards().getCardSensitiveDetails()).toMatchObject({ pan: expect.stringMatching(/^\d{16}$/) });
});

it('renews the session without asking, until it is revoked', async () => {
  await control.run('immersve', 'expireSession', { address: owner, isRevoked: false });
  expect(await cards().getFundingSources()).toHaveLength(1);
  expect(await secureStorage.read('card-session-immersve')).toContain(owner);
  await control.run('immersve', 'expireSession', { address: owner, isRevoked: true });
  await expect(cards().getFundingSources()).rejects.toMatchObject({ code: CardProviderErrorCode.InvalidCredentials });
  expect(cards().state).toMatchObject({ isAuthenticated: false, cardHomeData: null });
  expect(await secureStorage.has('card-session-immersve')).toBe(false);
});

it('recognises a returning cardholder, who then sets a PIN that is stored nowhere', async () => {
  expect(await signIn()).toMatchObject({ done: true });
  await cards().fetchCardHomeData({ force: true });
  const { id } = cards().state.cardHomeData!.card!;
  await cards().unfreezeCard(id);
  expect(cards().state.cardHomeData!.alerts).toEqual([]);
  await control.run('immersve', 'purchase', { address: owner, amount: '5', merchant: 'Kiosk' });
  await cards().fetchCardHomeData({ force: true });
  expect(cards().state.cardHomeData!.alerts).toMatchObject([{ type: 'close_to_spending_limit' }]);
  await cards().setCardPin(id, '4821');
  await expect(cards().setCardPin(id, '12')).rejects.toMatchObject({ name: 'CardProviderError' });
  expect(JSON.stringify(wallet.Engine.state)).not.toContain('"4821"');
});
