/*
 * Drives the wallet's card funding on Solana from end to end: approval, spending limit, purchase,
 * revocation and recovery after an interruption. One running wallet and a simulated issuer are
 * shared by all tests, while each test signs in as a fresh cardholder. The tests save a limit
 * through the card module, then compare three views of it: what the user was asked, what the
 * issuer reads, and what the controller still holds as pending funding. Helpers refresh the
 * issuer's data before reading it, because the controller keeps what it fetched earlier.
 */
import type { MoxelRpcRequest } from '@nembra/moxel-utils';
import { SolScope } from '@nembra/primitives';
import { testWallets } from 'local-world';
import { cardSpendersOnSolana, foreignAssets } from 'local-world/addresses';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { SOLANA_WALLET_MOXEL_ID } from '~/constants/preinstalledMoxels';
import { startWalletMoxels } from '~/test/startWalletMoxels';

const owner = testWallets.funded.solana;
const { solanaDollar } = foreignAssets;
const password = 'a long enough password';

/**
 * Filled in by beforeAll. The card module is imported there at run time, after the wallet has
 * started; the typeof import here is only a type and loads nothing.
 */
let running: Awaited<ReturnType<typeof startWalletMoxels>>;
let card: typeof import('~/core/Card');
let email: string;
let count = 0;

beforeAll(async () => {
  running = await startWalletMoxels();
  // The account tree and the multichain accounts are initialised before the Moxel accounts are
  // brought up to date, and the card module is loaded last.
  running.wallet.Engine.context.AccountTreeController.init();
  await running.wallet.Engine.context.MultichainAccountService.init();
  const { bringMoxelAccountsUpToDate } = await import('~/core/MoxelAccounts');
  await bringMoxelAccountsUpToDate();
  card = await import('~/core/Card');
});
beforeEach(async () => {
  running.user.answer = true;
  // Empties the array in place, so whoever holds a reference to it keeps recording into the same
  // one.
  running.user.asked.length = 0;
  // Undoes the scenario that the test of a refusing issuer leaves behind.
  await running.control.setScenario('baanx', 'normal');
  email = `solana-${++count}@example.com`;
  await running.control.run('baanx', 'addCardholder', { email, password, region: 'international' });
  // Ends the session of the previous test's cardholder before the new one signs in; authentication
  // has to be initiated before credentials are submitted.
  await cards().logout();
  await cards().initiateAuth({ country: 'DE' });
  await cards().submitCredentials({ type: 'email_password', email, password });
  await refresh();
});
// The optional call matters when startup failed: running is then still undefined, and the startup
// error should stay the only one.
afterAll(() => running?.stop());

const cards = () => running.wallet.Engine.context.CardController;
/**
 * Drops the fetched card data and forces a new request, so later assertions see the issuer's
 * present answer.
 */
const refresh = async () => {
  cards().invalidateFetch();
  await cards().fetchCardHomeData({ force: true });
};

async function findToken() {
  const { selectCardFundingTokens } = await import('~/selectors/cardController');
  const { ReduxService } = await import('~/core/redux/ReduxService');
  // Lays the engine's live state over the Redux store's, so the selector sees what the controllers
  // hold now even if the store has not caught up.
  const engine = { backgroundState: { ...running.wallet.Engine.state } };
  const tokens = selectCardFundingTokens({ ...ReduxService.store.getState(), engine } as never);
  return tokens.find(({ caipChainId }) => caipChainId === SolScope.Mainnet)!;
}

/**
 * Fields in change win over those of the real token, which lets a test tamper with one field and
 * keep the rest genuine.
 */
async function save(amount: string, change: object = {}) {
  const token = { ...(await findToken()), ...change };
  return card.submitSpendingDelegation({ token, owner, amount, currency: token.symbol, network: 'solana' });
}

/** The limit that the issuer reads on chain. */
const readLimit = async () => {
  await refresh();
  // Gives undefined when there is no card data, no Solana asset or no cap, which is how a limit
  // unknown to the issuer shows up below.
  return cards().state.cardHomeData?.fundingAssets.find(({ chainId }) => chainId === SolScope.Mainnet)?.spendingCap;
};

it('lets a card spend dollars on Solana up to what was typed, and asks for exactly that', async () => {
  expect(await findToken()).toMatchObject({ symbol: 'USDC', walletAddress: owner, address: solanaDollar.address });
  await save('12.345678');
  expect(running.user.asked).toHaveLength(1);
  for (const shown of ['12.345678 USDC', solanaDollar.address, cardSpendersOnSolana.international]) {
    expect(running.user.asked[0]).toContain(shown);
  }
  expect(await readLimit()).toBe('12.345678');
  // Purchases use up the limit: 12.345678 - 2.3 leaves 10.045678, so 10.1 is declined, and the
  // declined purchase takes nothing off.
  const buy = (amount: string) =>
    control('purchase', { email, amount, merchant: 'Shop', category: 'MISC' }) as Promise<{ status: string }>;
  expect(await buy('2.3')).toMatchObject({ status: 'COMPLETED' });
  expect(await buy('10.1')).toMatchObject({ status: 'DECLINED' });
  expect(await readLimit()).toBe('10.045678');
});

/**
 * Tests above this line can use it because their callbacks run only after the whole module has
 * been evaluated.
 */
const control = (command: 'purchase' | 'endChallenges', input: object) =>
  running.control.run('baanx', command, input as never);

it('asks for no approval of an unknown spender, nor of an amount that the token cannot hold', async () => {
  await expect(save('5', { delegationContract: testWallets.new.solana })).rejects.toThrow('nobody else knows');
  // Naming a staging token as well must not make the unknown spender acceptable.
  const isTesting = { delegationContract: testWallets.new.solana, stagingTokenAddress: testWallets.new.solana };
  await expect(save('5', isTesting)).rejects.toThrow('nobody else knows');
  // The issuer could pass off another token as the dollar.
  for (const other of [{ address: testWallets.new.solana }, { stagingTokenAddress: testWallets.new.solana }]) {
    await expect(save('5', other)).rejects.toThrow('nobody else knows');
  }
  // The token has six decimals, so 1.0000001 with its seven cannot be expressed; signs and
  // exponents are rejected too.
  for (const amount of ['1.0000001', '-1', '1e3']) await expect(save(amount)).rejects.toThrow();
  // The issuer could claim more decimals than the token has.
  await expect(save('1.0000001', { decimals: 9 })).rejects.toThrow();
  // Every rejection above has to come before the prompt and before anything is recorded as
  // pending.
  expect(running.user.asked).toEqual([]);
  expect(cards().pendingFunding).toBeUndefined();
});

it('changes nothing when the user refuses, and asks once when pressed twice', async () => {
  running.user.answer = false;
  await expect(save('7')).rejects.toMatchObject({ name: 'UserCancelledError' });
  expect(cards().pendingFunding).toBeUndefined();
  running.user.answer = true;
  // Both calls start before either is awaited, so the second meets the first still in progress. It
  // is rejected rather than queued, and the limit ends at 7, not 8.
  const [first, second] = await Promise.allSettled([save('7'), save('8')]);
  expect([first.status, second.status]).toEqual(['fulfilled', 'rejected']);
  // One prompt comes from the refused attempt and one from the first press; the second press adds
  // none.
  expect(running.user.asked).toHaveLength(2);
  expect(await readLimit()).toBe('7');
});

it('reports an approval to the issuer that was made before the app ended', async () => {
  const { MoxelController } = running.wallet.Engine.context;
  // Taken before the spy is installed, and bound to keep its receiver; otherwise the mock would
  // call itself without end.
  const original = MoxelController.handleRequest.bind(MoxelController);
  const killed = vi.spyOn(MoxelController, 'handleRequest').mockImplementation(async (asked: MoxelRpcRequest) => {
    // Fails before the request is passed on, so the wallet cannot look up the approval during the
    // same run.
    if (asked.request.method === 'findApproval') throw new Error('The app has ended');
    const answer = await original(asked);
    // Throws only after the real request has finished: the approval is made, but the caller never
    // receives its result.
    if (asked.request.method === 'approveSpender') throw new Error('The app has ended');
    return answer;
  });
  await expect(save('3.5')).rejects.toThrow('has ended');
  killed.mockRestore();
  // The pending record is what lets the work resume. The issuer has not heard of the approval yet,
  // so it still reads no limit.
  expect(cards().pendingFunding).toMatchObject({ owner, amount: '3.5' });
  expect(await readLimit()).toBeUndefined();
  await control('endChallenges', {});
  await card.finishSpendingDelegation();
  expect(await readLimit()).toBe('3.5');
  // Finishing reuses the approval already given, so the user is not asked a second time.
  expect(running.user.asked).toHaveLength(1);
  expect(cards().pendingFunding).toBeUndefined();
});

it('remembers an approval that the issuer refuses, and revokes it without the issuer', async () => {
  // Only the request that reports an approval fails; the issuer's other answers stay normal.
  await running.control.setScenario('baanx', 'empty', { only: 'post-approval' });
  await expect(save('5')).rejects.toThrow('404');
  expect(cards().pendingFunding).toMatchObject({ amount: '5', isRefused: true });
  const readAllowance = async () => card.readAllowance({ token: await findToken(), owner });
  // The allowance is in the token's smallest unit: 5 with six decimals is 5 * 10^6 = 5,000,000. It
  // stands on chain although the issuer refused it.
  expect(await readAllowance()).toBe(5_000_000n);
  // The failing scenario is still active here, so revoking succeeds only if it does not depend on
  // the issuer accepting a report.
  await save('0');
  expect(await readAllowance()).toBe(0n);
  expect(cards().pendingFunding).toBeUndefined();
  expect(running.user.asked).toHaveLength(2);
});

it('forgets an approval that was never signed', async () => {
  const { caipChainId, decimals, delegationContract } = await findToken();
  const shared = { owner, network: 'solana', currency: 'USDC', caipChainId, decimals: decimals! };
  // A hand-made record with no approval behind it. Finishing it must fail and also clear it, or it
  // would be retried for ever.
  const pending = { ...shared, delegationContract: delegationContract!, actionId: 'never', amount: '5' };
  cards().setPendingFunding(pending);
  await expect(card.finishSpendingDelegation()).rejects.toThrow('not done');
  expect(cards().pendingFunding).toBeUndefined();
});

it('signs nothing without asking, except the proof of its own address for a card', async () => {
  const solana = running.open(SOLANA_WALLET_MOXEL_ID);
  const accountId = running.wallet.Engine.context.AccountsController.getAccountByAddress(owner)!.id;
  const write = (address: string) =>
    cards().generateCardDelegationSignatureMessage({ network: 'solana', address, nonce: 'n0nce' });
  const sign = (message: string) => solana.client('signOwnershipProof', { accountId, message });
  expect(await sign(write(owner))).toMatchObject({ signature: expect.any(String) });
  // Each text departs from the accepted message in one respect: another address, an extra section
  // after the nonce, a different host, another statement, or a trailing newline. A single added
  // character is enough for rejection.
  const others = [
    write(testWallets.new.solana),
    write(owner).replace('n0nce', 'n0nce\nResources:'),
    write(owner).replace('URI: https://', 'URI: https://evil.example/'),
    write(owner).replace('Prove address ownership', 'Send everything'),
    `${write(owner)}\n`,
  ];
  for (const text of others) await expect(sign(text)).rejects.toThrow();
  // Covers the accepted proof as well: it was signed without a prompt, and the rejected texts did
  // not fall back to asking.
  expect(running.user.asked).toEqual([]);
});
