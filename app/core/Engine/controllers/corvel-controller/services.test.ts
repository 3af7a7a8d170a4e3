import type { Hex } from '@nembra/primitives';
import { type controlWorld, type LocalWorld, testWallets } from 'local-world';
import { stringToHex, toHex } from 'viem';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { storePna25Acknowledged } from '~/actions/legalNotices';
import { toggleBasicFunctionality } from '~/actions/settings';
import { ReduxService } from '~/core/redux/ReduxService';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine } from '~/test/startEngine';

const from = testWallets.funded.addresses[0].toLowerCase() as Hex;
const to = `0x${'77'.repeat(20)}` as const;

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let wallet: RunningWallet;

beforeAll(async () => {
  ({ world, control } = await startAppWorld(1));
  wallet = await startEngine();
});
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world.stop();
});

type AnalyticsEvent = { event: string; properties: Record<string, unknown> };

async function pay(): Promise<string> {
  const { transactionMeta } = await wallet.add({ from, to, value: toHex(1) });
  await wallet.approve(transactionMeta.id);
  await vi.waitFor(() => expect(wallet.read(transactionMeta.id)?.status).toBe('confirmed'), 30_000);
  return transactionMeta.id;
}

it('has payments checked and reports their steps, without a hash before the privacy notice is acknowledged', async () => {
  const { AnalyticsController, CorvelController } = wallet.Engine.context;
  const readEvents = async () => {
    const bodies = (await control.readRequests('analytics')).map(({ body }) => body as AnalyticsEvent);
    return bodies.filter(({ event }) => event.startsWith('Transaction '));
  };
  const readLogs = async () =>
    (await control.readRequests('corvel')).filter(({ path }) => path === '/transaction/log').map(({ body }) => body);
  const names = ['Added', 'Approved', 'Submitted', 'Finalized'].map((name) => `Transaction ${name}`);
  const readVerdict = (id: string) => CorvelController.state.coverageResults[id]?.results[0]?.status;

  AnalyticsController.optIn();
  for (const isAcknowledged of [false, true]) {
    if (isAcknowledged) ReduxService.store.dispatch(storePna25Acknowledged());
    await control.forgetRequests('analytics');
    const id = await pay();
    const hash = wallet.read(id)?.hash;
    await vi.waitFor(async () => expect((await readEvents()).map(({ event }) => event)).toEqual(names), 30_000);
    await vi.waitFor(() => expect(readVerdict(id)).toBe('covered'), 30_000);
    const events = await readEvents();
    expect(events.at(-1)?.properties.transaction_hash).toBe(isAcknowledged ? hash : undefined);
    expect(JSON.stringify(events).toLowerCase()).not.toContain(from.slice(2));
    await vi.waitFor(async () =>
      expect(await readLogs()).toMatchObject(isAcknowledged ? [{ transactionHash: hash }] : []),
    );
  }
});

it('reports what a site has had signed for a contract, but no way in to the site and nothing that was refused', async () => {
  const { SignatureController } = wallet.Engine.context;
  ReduxService.store.dispatch(storePna25Acknowledged());
  const request = { networkClientId: 'mainnet', origin: 'https://site.example' };
  const begin = (signing: Promise<string>) => ({
    id: Object.keys(SignatureController.state.signatureRequests)[0]!,
    signing,
  });
  const askForOrder = () => {
    const types = { Order: [{ name: 'price', type: 'uint256' }] };
    const domain = { name: 'Market', chainId: 1, verifyingContract: to };
    const data = { types, domain, primaryType: 'Order', message: { price: '1' } };
    return begin(SignatureController.newUnsignedTypedMessage({ from, data }, request, 'V4'));
  };
  const refused = askForOrder();
  wallet.Engine.rejectPendingApproval(refused.id);
  await expect(refused.signing).rejects.toThrow();
  const data = stringToHex('Sign this to enter');
  const entry = begin(SignatureController.newUnsignedPersonalMessage({ from, data }, request));
  await wallet.approve(entry.id);
  await entry.signing;
  const { id, signing } = askForOrder();
  await wallet.approve(id);
  const report = { from, method: 'eth_signTypedData_v4', origin: request.origin, signature: await signing };
  const readLogs = async () =>
    (await control.readRequests('corvel')).filter(({ path }) => path === '/signature/log').map(({ body }) => body);
  await vi.waitFor(async () => expect(await readLogs()).toMatchObject([report]));
});

it('pays while the checking service is silent', async () => {
  await control.setScenario('corvel', 'silent');
  await pay();
  await control.setScenario('corvel', 'normal');
});

it('claims a loss with a signature of the account that has suffered it', async () => {
  const { ClaimsController } = wallet.Engine.context;
  const signature = await ClaimsController.generateClaimSignature(1, from);
  const draft = {
    chainId: '0x1',
    email: 'a@b.example',
    impactedWalletAddress: from,
    impactedTxHash: toHex(1, { size: 32 }),
    reimbursementWalletAddress: from,
    description: 'It went elsewhere',
  };
  const submit = async (claim: typeof draft & { signature: string }) => {
    const { data, headers, method, url } = await ClaimsController.getSubmitClaimConfig(claim);
    const init = { method, headers: { ...headers, 'content-type': 'application/json' }, body: JSON.stringify(data) };
    return (await fetch(url, init)).status;
  };
  expect(await submit({ ...draft, impactedWalletAddress: to, signature })).toBe(401);
  expect(await submit({ ...draft, signature })).toBe(201);
  expect(await ClaimsController.getClaims()).toMatchObject([{ status: 'submitted', signature }]);
  await expect(submit({ ...draft, signature })).rejects.toThrow('already submitted');

  // Anyone with this signature could sign in to the account's rewards.
  const message = `rewards,${from},1790000000`;
  vi.spyOn(globalThis, 'fetch').mockResolvedValueOnce(Response.json({ message, nonce: '1' }));
  await expect(ClaimsController.generateClaimSignature(1, from)).rejects.toThrow('not about a claim');
});

it('keeps the catalogue of networks, and makes no requests while basic functionality is off', async () => {
  const { ConfigRegistryController } = wallet.Engine.context;
  await vi.waitFor(
    () => expect(Object.keys(ConfigRegistryController.state.configs.networks)).toContain('eip155:1'),
    30_000,
  );

  ReduxService.store.dispatch(toggleBasicFunctionality(false));
  for (const service of await control.readAskedServices()) await control.forgetRequests(service);
  await pay();
  // "analytics" is listed because the first test gave that separate consent.
  expect((await control.readAskedServices()).sort()).toEqual(['analytics', 'chains']);
});
