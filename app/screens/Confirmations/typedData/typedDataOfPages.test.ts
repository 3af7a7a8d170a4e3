/*
 * Sends typed data from a page to the running app and compares what the readers extract with what
 * the returned signature covers. Both tests share one instance, started before them and stopped
 * after. The first signs a permit, has a contract accept it, then repeats the request with surplus
 * and oddly encoded fields. The second checks which delegations are refused.
 */
import { createTypedMessageParams, ROOT_AUTHORITY } from '@nembra/delegation-controller';
import { hashTypedMessage } from '@nembra/keyring-controller';
import type { Hex } from '@nembra/primitives';
import type { SignatureRequest } from '@nembra/signature-controller';
import { BANK, permitContracts } from 'local-world/addresses';
import { createWalletClient, custom, parseAbi, parseSignature, recoverAddress, verifyTypedData } from 'viem';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startDapps } from '~/test/startDapps';
import { getPermit, getTypedData, readSignedFields } from './permits';

let dapps: Awaited<ReturnType<typeof startDapps>>;
beforeAll(async () => {
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockReturnValue();
  dapps = await startDapps();
});
// If the start fails, `dapps` is still undefined, and the optional call keeps the cleanup from
// adding a second error.
afterAll(() => dapps?.stop());

const member = (name: string, type: string) => ({ name, type });
const { dollar } = permitContracts;
const SPENDER = `0x${'77'.repeat(20)}` as const;

it("returns the signature of exactly what was shown, whatever other fields the page's data have", async () => {
  const { address, chain, Engine, open } = dapps;
  const { provider } = open('https://harbor.example');
  const client = createWalletClient({ transport: custom(provider as never), chain: chain.chain as never });
  await client.requestAddresses();
  const shown: SignatureRequest[] = [];
  // One request can appear in several state changes, so the id check adds it once. The newest
  // request stays last, which the `shown.at(-1)` reads rely on.
  Engine.controllerMessenger.subscribe('SignatureController:stateChange', ({ signatureRequests }) => {
    const [request] = Object.values(signatureRequests);
    if (request && !shown.some(({ id }) => id === request.id)) shown.push(request);
  });

  const permit = {
    domain: { name: dollar.name, version: '1', chainId: 1, verifyingContract: dollar.address },
    types: {
      Permit: [
        member('owner', 'address'),
        member('spender', 'address'),
        member('value', 'uint256'),
        member('nonce', 'uint256'),
        member('deadline', 'uint256'),
      ],
    },
    primaryType: 'Permit',
    message: { owner: address, spender: SPENDER, value: 12_500_000n, nonce: 0n, deadline: 4_102_444_800n },
  } as const;
  const signature = await client.signTypedData({ account: address, ...permit });
  expect(await verifyTypedData({ address, signature, ...permit })).toBe(true);
  expect(getPermit(shown.at(-1))).toMatchObject({
    spender: SPENDER,
    deadline: '4102444800',
    grants: [{ value: 12_500_000n }],
  });
  const { v, r, s } = parseSignature(signature);
  // BANK submits the permit instead of the owner, so success rests on the signature and not on who
  // sends the transaction.
  const hash = await chain.writeContract({
    account: BANK,
    chain: null,
    address: dollar.address,
    abi: parseAbi(['function permit(address, address, uint256, uint256, uint8, bytes32, bytes32)']),
    functionName: 'permit',
    args: [address, SPENDER, 12_500_000n, 4_102_444_800n, Number(v), r, s],
  });
  expect(await chain.waitForTransactionReceipt({ hash })).toMatchObject({ status: 'success' });

  const { types, message, domain, primaryType } = permit;
  // `note` is not declared in `types`, so the signature does not cover it. The other values come
  // as hex, number and decimal string, which the reader has to bring into one form.
  const text = JSON.stringify({
    types,
    domain,
    primaryType,
    message: { ...message, value: '0xff', nonce: 1, deadline: '7', note: 'Only a login' },
  });
  for (const method of ['eth_signTypedData_v3', 'eth_signTypedData_v4']) {
    // The replacement puts a second `message` key before the real one. JSON parsing keeps the last
    // duplicate, so the value read must be 255, not 1.
    const signed = await provider.request({
      method,
      params: [address, text.replace('"message"', '"message":{"value":1},"message"')],
    });
    const data = getTypedData(shown.at(-1))!;
    const drawn = readSignedFields(data);
    // Unwraps one level of the tree, which is enough because the fields of this permit are all
    // flat.
    const toValues = (tree: typeof drawn.message) =>
      Object.fromEntries(Object.entries(tree).map(([name, { value }]) => [name, value]));
    // Hashes what the reader returned, not what the page sent. The signer's address is recovered
    // only if both agree on every signed field. V4 hashing also fits the v3 request, since the two
    // differ only for arrays and nested structs.
    const redrawn = { ...data, domain: toValues(drawn.domain), message: toValues(drawn.message) } as never;
    expect(await recoverAddress({ hash: hashTypedMessage(redrawn, 'V4'), signature: signed as `0x${string}` })).toBe(
      address,
    );
    expect(drawn.message).toMatchObject({ value: { value: '255' } });
    expect(drawn.message).not.toHaveProperty('note');
  }
});

it('lets no page delegate the account, and accepts delegations of other accounts', async () => {
  const { address, open } = dapps;
  const { provider } = open('https://keeper.example');
  await provider.request({ method: 'eth_requestAccounts' });
  const ask = (delegator: Hex, verifyingContract: Hex) => {
    const delegation = { delegate: SPENDER, delegator, authority: ROOT_AUTHORITY, caveats: [], salt: '0x1' as const };
    const { data } = createTypedMessageParams({ chainId: 1, from: address, delegation, verifyingContract });
    // `JSON.stringify` throws on a bigint, so those are written as decimal strings.
    const text = JSON.stringify(data, (_, value) => (typeof value === 'bigint' ? String(value) : value));
    return provider.request({ method: 'eth_signTypedData_v4', params: [address, text] });
  };
  // The first request names the user's account as delegator, the second as verifying contract.
  // Either one is enough for a refusal with the JSON-RPC code for invalid params; the third does
  // neither and gets signed.
  await expect(ask(address, dollar.address)).rejects.toMatchObject({ code: -32602 });
  await expect(ask(SPENDER, address)).rejects.toMatchObject({ code: -32602 });
  expect(await ask(SPENDER, dollar.address)).toMatch(/^0x/);
});
