import type { Hex } from '@nembra/primitives';
import { isClearedRequest, providerErrors, requestClearedError } from '@nembra/primitives';
import { stopClock } from '@nembra/test-kit';
import { encodeFunctionData, keccak256, parseAbi } from 'viem';
import { privateKeyToAccount } from 'viem/accounts';
import { describe, expect, it, vi } from 'vitest';
import { NoLongerDueError } from './NoLongerDueError';
import type { TransactionControllerOptions } from './options';
import { TransactionController } from './TransactionController';
import { createRecord, playNeighbours, RECIPIENT, SENDER, toWeiHex } from './testSetUp';
import type { TransactionMeta } from './types';

stopClock();

// The first account of the test phrase; it sends every transaction.
const account = privateKeyToAccount('0xac0974bec39a17e36ba4a6b4d238ff944bacb478cbed5efcae784d7bf4f2ff80');

const ANSWERS = {
  eth_getBlockByNumber: { gasLimit: '0x1c9c380', number: '0x1' },
  eth_getCode: '0x',
  eth_getTransactionCount: '0x0',
};

function setUp({
  transactions = [],
  answers,
  ...options
}: Partial<TransactionControllerOptions> & {
  transactions?: TransactionMeta[];
  answers?: Record<string, unknown>;
} = {}) {
  const { root, messenger, requests } = playNeighbours({ answers: { ...ANSWERS, ...answers } });
  const signTransaction = vi.fn(async (transaction: unknown) => {
    const { parseTransaction } = await import('viem');
    return parseTransaction((await account.signTransaction(transaction as never)) as Hex);
  });
  root.answer({ 'KeyringController:signTransaction': signTransaction as never });
  const events: string[] = [];
  const names = ['Approved', 'Submitted', 'Confirmed', 'Dropped', 'Failed', 'Rejected', 'Finished'] as const;
  for (const name of names) root.subscribe(`TransactionController:transaction${name}`, () => events.push(name));
  const controller = new TransactionController({ messenger, state: { transactions }, ...options });
  const read = (id: string) => controller.state.transactions.find((transaction) => transaction.id === id);
  return { root, controller, requests, events, read, signTransaction };
}

describe('a payment that another device can make or that can expire', () => {
  const paid = new NoLongerDueError('paid');
  function ask({
    lookAgain,
    answers,
    gas,
  }: {
    lookAgain?: () => Promise<void>;
    answers?: Record<string, unknown>;
    gas?: Hex;
  }) {
    const wallet = setUp({ answers: { eth_sendRawTransaction: `0x${'1'.repeat(64)}`, ...answers } });
    let confirm = () => {};
    const rejectRequest = vi.fn();
    const answer = new Promise<void>((resolve, reject) => {
      confirm = resolve;
      rejectRequest.mockImplementation((_id, error) => reject(error));
    });
    wallet.root.answer({
      'ApprovalController:addRequest': () => answer,
      'ApprovalController:rejectRequest': rejectRequest,
    });
    const added = wallet.controller.addTransaction(
      { from: SENDER, to: RECIPIENT, data: '0x01', gas },
      { networkClientId: 'mainnet', lookAgain, origin: 'https://harbor.example' },
    );
    return { ...wallet, added, confirm, rejectRequest };
  }

  it('is checked again between the approval and the signature', async () => {
    let isPaid = false;
    const lookAgain = async () => {
      if (isPaid) throw paid;
    };
    const { added, confirm, controller, signTransaction } = ask({ lookAgain, answers: { eth_estimateGas: '0x5300' } });
    const { result } = await added;
    isPaid = true;
    confirm();
    await expect(result).rejects.toBe(paid);
    expect(signTransaction).not.toHaveBeenCalled();
    expect(controller.state.transactions).toEqual([]);
  });

  it('is checked again before it is sent, when a device took long to sign', async () => {
    let isPaid = false;
    const lookAgain = async () => {
      if (isPaid) throw paid;
    };
    const { added, confirm, controller, requests, signTransaction } = ask({
      lookAgain,
      answers: { eth_estimateGas: '0x5300' },
    });
    const sign = signTransaction.getMockImplementation()!;
    signTransaction.mockImplementation(async (transaction) => {
      vi.setSystemTime(Date.now() + 60_000);
      isPaid = true;
      return sign(transaction);
    });
    const { result } = await added;
    confirm();
    await expect(result).rejects.toBe(paid);
    expect(requests.map(({ method }) => method)).not.toContain('eth_sendRawTransaction');
    expect(controller.state.transactions).toEqual([]);
  });

  it('is no longer asked about once it is not due, and a failed check alone does not end it', async () => {
    const lookAgain = vi.fn(async () => {});
    lookAgain.mockResolvedValueOnce().mockRejectedValueOnce(new Error('No network')).mockRejectedValueOnce(paid);
    const { added, controller, rejectRequest } = ask({ lookAgain, answers: { eth_estimateGas: '0x5300' } });
    const { result } = await added;
    result.catch(() => undefined);
    await vi.advanceTimersByTimeAsync(10_000);
    expect(controller.state.transactions).toHaveLength(1);
    await vi.advanceTimersByTimeAsync(60_000);
    expect(rejectRequest).toHaveBeenCalledExactlyOnceWith(expect.any(String), paid);
    expect(lookAgain).toHaveBeenCalledTimes(3);
    await expect(result).rejects.toBe(paid);
    expect(controller.state.transactions).toEqual([]);
  });

  it.each<{ asked: string; gas?: Hex; answers: unknown[]; isSent: boolean }>([
    { asked: 'would have worked', answers: ['0x5300'], isSent: false },
    { asked: 'would have worked with the gas limit of the dapp', gas: '0x6000', answers: ['0x5300'], isSent: false },
    { asked: 'would have failed with the gas limit of the dapp', gas: '0x6000', answers: [], isSent: true },
    { asked: 'would have failed, which the user has seen', answers: [new Error('execution reverted')], isSent: true },
    {
      asked: 'would have worked, and fails only at a node that is behind',
      answers: ['0x5300', new Error('execution reverted'), '0x5300'],
      isSent: true,
    },
  ])('is sent although it would fail now: $isSent, if at the request it $asked', async ({ answers, gas, isSent }) => {
    const estimates = [...answers];
    const estimate = () => {
      const answer = estimates.shift() ?? new Error('execution reverted');
      if (answer instanceof Error) throw answer;
      return answer;
    };
    const { added, confirm, signTransaction } = ask({ answers: { eth_estimateGas: estimate }, gas });
    const { result } = await added;
    await vi.advanceTimersByTimeAsync(100);
    confirm();
    await vi.advanceTimersByTimeAsync(10_000);
    if (isSent) await result;
    else await expect(result).rejects.toMatchObject({ name: 'NoLongerDueError', code: 'would_fail' });
    expect(signTransaction).toHaveBeenCalledTimes(isSent ? 1 : 0);
  });

  it('notes how much gas it needs when the limit of the dapp is too low', async () => {
    const estimate = ([{ gas }]: [{ gas?: Hex }]) => {
      if (gas) throw new Error('gas required exceeds allowance');
      return '0x9000';
    };
    const { added, read } = ask({ answers: { eth_estimateGas: estimate }, gas: '0x6000' });
    const { id } = (await added).transactionMeta;
    await vi.advanceTimersByTimeAsync(100);
    expect(read(id)).toMatchObject({ txParams: { gas: '0x6000' }, gasLimitNoBuffer: '0x9000' });
    expect(read(id)?.simulationFails).toBeUndefined();
  });

  it.each([
    { reason: 'execution reverted', warns: true },
    { reason: 'Too many requests', warns: false },
  ])('warns of a transaction with the gas limit of the dapp if the node says "$reason": $warns', async (failure) => {
    const estimate = () => {
      throw new Error(failure.reason);
    };
    const { added, read } = ask({ answers: { eth_estimateGas: estimate }, gas: '0x6000' });
    const { id } = (await added).transactionMeta;
    await vi.advanceTimersByTimeAsync(100);
    expect(read(id)).toMatchObject({ txParams: { gas: '0x6000' } });
    expect(read(id)?.simulationFails !== undefined).toBe(failure.warns);
  });
});

describe('how a transaction ends', () => {
  it('a rejection by the user has the error that dapps know, and leaves no record', async () => {
    const { root, controller, events } = setUp();
    root.answer({ 'ApprovalController:addRequest': () => Promise.reject(providerErrors.userRejectedRequest()) });
    const { result } = await controller.addTransaction({ from: SENDER, to: RECIPIENT }, { networkClientId: 'mainnet' });
    await expect(result).rejects.toMatchObject({
      code: 4001,
      message: 'Nembra Tx Signature: User denied transaction signature.',
    });
    expect(controller.state.transactions).toEqual([]);
    expect(events).toEqual(['Finished', 'Rejected']);
  });

  it('a request that the wallet withdraws is not reported as refused by the user', async () => {
    const { root, controller } = setUp();
    root.answer({ 'ApprovalController:addRequest': () => Promise.reject(requestClearedError()) });
    const { result } = await controller.addTransaction({ from: SENDER, to: RECIPIENT }, { networkClientId: 'mainnet' });
    const error = await result.catch((reason) => reason);
    expect(error).toMatchObject({ code: 4001, message: expect.stringContaining('The wallet withdrew') });
    expect(isClearedRequest(error)).toBe(true);
  });

  it('fails unpublished when the record cannot be written, or the signature is not the sender’s', async () => {
    const options = { networkClientId: 'mainnet', requireApproval: false };
    const diskFull = setUp({ flush: () => Promise.reject(new Error('The disk is full')) });
    const first = await diskFull.controller.addTransaction({ from: SENDER, to: RECIPIENT }, options);
    await expect(first.result).rejects.toThrow('The disk is full');
    const foreign = setUp();
    const second = await foreign.controller.addTransaction({ from: RECIPIENT, to: SENDER }, options);
    await expect(second.result).rejects.toThrow('The signature does not belong to the sender');
    for (const { controller, requests } of [diskFull, foreign]) {
      expect(controller.state.transactions[0]?.status).toBe('failed');
      expect(requests.map(({ method }) => method)).not.toContain('eth_sendRawTransaction');
    }
  });

  it('stays in the list as failed when a node answers with the error of a user’s rejection', async () => {
    const refusal = Object.assign(new Error('User denied'), { code: 4001 });
    const { controller } = setUp({ answers: { eth_sendRawTransaction: refusal } });
    const options = { networkClientId: 'mainnet', requireApproval: false };
    const { result } = await controller.addTransaction({ from: SENDER, to: RECIPIENT }, options);
    await expect(result).rejects.toThrow('User denied');
    expect(controller.state.transactions).toMatchObject([{ status: 'failed', hash: expect.any(String) }]);
  });

  it('fails before the signature when it cannot be estimated and the user is not asked', async () => {
    const { controller, signTransaction } = setUp({ answers: { eth_estimateGas: new Error('invalid opcode') } });
    const options = { networkClientId: 'mainnet', requireApproval: false };
    const { result } = await controller.addTransaction({ from: SENDER, to: RECIPIENT, data: '0x01' }, options);
    await expect(result).rejects.toThrow('would fail: invalid opcode');
    expect(signTransaction).not.toHaveBeenCalled();
  });

  it('at the start, an unfinished transaction of an earlier run that no node has is ended', () => {
    const required = (id: string, status: TransactionMeta['status']) => createRecord({ id, status });
    const { controller, read } = setUp({
      transactions: [
        createRecord({ id: 'asked' }),
        createRecord({ id: 'plain', status: 'approved' }),
        createRecord({ id: 'parent', status: 'approved', requiredTransactionIds: ['done'] }),
        createRecord({ id: 'late parent', status: 'approved', requiredTransactionIds: ['done', 'open', 'sent'] }),
        required('done', 'confirmed'),
        required('open', 'approved'),
        { ...required('sent', 'submitted'), hash: '0x1' },
      ],
    });
    controller.init();
    const message = 'Transaction incomplete at startup';
    expect(read('asked')).toBeUndefined();
    expect(read('plain')?.error?.message).toBe(message);
    expect(read('parent')?.error?.message).toBe(`${message} with all required transactions confirmed`);
    expect(read('late parent')?.error?.message).toBe(message);
    expect(read('open')?.error?.message).toBe('Parent transaction incomplete at startup');
    expect([read('done')?.status, read('sent')?.status]).toEqual(['confirmed', 'submitted']);
    controller.destroy();
  });

  it('an external transaction is confirmed, and drops those that it has replaced', () => {
    const txParams = { nonce: '0x7' } as const;
    const { controller, events, read } = setUp({
      transactions: [
        createRecord({ id: 'slow', status: 'submitted', txParams }),
        createRecord({ id: 'failed', status: 'failed', txParams: { nonce: '0x07' } }),
        createRecord({ id: 'received', type: 'incoming', status: 'confirmed', txParams }),
      ],
    });
    // With a checksum in mixed case, as block explorers write addresses.
    const from = account.address;
    const external = createRecord({
      id: 'external',
      hash: '0xab',
      status: 'submitted',
      txParams: { ...txParams, from },
    });
    controller.confirmExternalTransaction(external, { status: '0x1' });
    expect(read('external')).toMatchObject({ status: 'confirmed', txReceipt: { status: '0x1' } });
    const replaced = { replacedBy: '0xab', replacedById: 'external' };
    expect(read('slow')).toMatchObject({ status: 'dropped', ...replaced });
    expect(read('failed')).toMatchObject({ status: 'failed', ...replaced });
    expect(read('received')).not.toHaveProperty('replacedBy');
    expect(events).toEqual(['Dropped', 'Confirmed']);
    expect(() => controller.confirmExternalTransaction({ ...external, id: 'again' }, {})).toThrow('already known');
  });
});

describe('what a dapp may not request', () => {
  const execute = '0xe9ae5c53';
  const abi = parseAbi(['function execute((address, uint256, bytes))']);
  const executeOne = encodeFunctionData({ abi, args: [[RECIPIENT, 1n, '0x']] });
  it.each([
    { name: 'an upgrade of the account', params: { to: RECIPIENT, authorizationList: [{ address: RECIPIENT }] } },
    { name: 'a hidden batch', params: { to: SENDER, data: execute } },
    { name: 'a batch hidden by its spelling', params: { to: SENDER.slice(2), data: ` ${execute.slice(2)}` } },
    { name: 'a call of the account by itself', params: { to: SENDER, data: executeOne } },
    { name: 'its calls by the manager of delegations', params: { to: RECIPIENT, data: '0xcef6d209' } },
    { name: 'an amount that is none', params: { to: RECIPIENT, value: '1.5' } },
    { name: 'a tip above its maximum', params: { to: RECIPIENT, maxFeePerGas: '0x1', maxPriorityFeePerGas: '0x2' } },
    { name: 'another chain', params: { to: RECIPIENT, chainId: '0x2' } },
    { name: 'nothing', params: {} },
  ])('$name', async ({ params }) => {
    const { controller } = setUp();
    const request = controller.addTransaction({ from: SENDER, ...params } as never, {
      networkClientId: 'mainnet',
      origin: 'https://dapp.test',
    });
    await expect(request).rejects.toMatchObject({ code: -32602 });
  });

  const authorizationList = [{ address: RECIPIENT }];
  it.each([
    { name: 'an authorization of its own', params: { to: RECIPIENT }, request: { authorizationList } },
    { name: 'an authorization in a call', params: { to: RECIPIENT, authorizationList } },
    { name: 'an amount that is none', params: { to: RECIPIENT, value: '1.5' } },
    { name: 'the id of another kind of request', params: { to: RECIPIENT }, request: { batchId: 'a-b' } },
    { name: 'another batch in a call without a recipient', params: { data: execute } },
    { name: 'another batch hidden by its spelling', params: { to: SENDER, data: execute.slice(2) } },
  ])('a batch with $name', async ({ params, request }) => {
    const { root, controller } = setUp();
    root.answer({ 'AccountsController:getState': () => ({ internalAccounts: { accounts: { account } } }) as never });
    const batch = { from: SENDER, networkClientId: 'mainnet', origin: 'https://dapp.test', transactions: [{ params }] };
    await expect(controller.addTransactionBatch({ ...batch, ...request } as never)).rejects.toMatchObject({
      code: -32602,
    });
  });
});

describe('changes before the approval', () => {
  const estimate = (gwei: number) => ({ maxFeePerGas: toWeiHex(gwei), maxPriorityFeePerGas: toWeiHex(1) });
  const gasFeeEstimates = { type: 'fee-market', low: estimate(1), medium: estimate(2), high: estimate(3) } as const;

  it('keep the fields that are not named, and take the fees of a level from its estimate', () => {
    const txParams = { gas: '0x5208', ...estimate(9) } as const;
    const { controller, read } = setUp({
      transactions: [createRecord({ userEditedGasLimit: true, gasFeeEstimates, txParams })],
      isAutomaticGasFeeUpdateEnabled: () => true,
    });
    controller.updateTransactionGasFees('1', { gas: '0x6000', userEditedGasLimit: false });
    expect(read('1')).toMatchObject({ userEditedGasLimit: true, txParams: { gas: '0x6000', ...estimate(9) } });
    controller.updateTransactionGasFees('1', { userFeeLevel: 'medium', ...estimate(50) });
    expect(read('1')?.txParams).toMatchObject(estimate(2));
    expect(() => controller.updateTransactionGasFees('1', { gasPrice: '0x1' })).toThrow('Invalid transaction params');
    expect(read('1')?.txParams).toMatchObject(estimate(2));
  });

  it('do not reach a transaction that is approved meanwhile', async () => {
    let approve = () => {};
    const { controller, read } = setUp({
      transactions: [createRecord()],
      answers: {
        eth_getCode: () => {
          approve();
          return '0x60';
        },
      },
    });
    const transaction = read('1') as TransactionMeta;
    approve = () => controller.updateTransaction({ ...transaction, status: 'approved' }, 'the user says yes');
    await expect(controller.updateEditableParams('1', { data: '0x12345678' })).rejects.toThrow('approved');
    expect(read('1')).toEqual({ ...transaction, status: 'approved' });
  });

  it('get their estimates at once, also right after another transaction', async () => {
    const { root, controller, read } = setUp();
    root.answer({ 'ApprovalController:addRequest': () => new Promise(() => {}) });
    const add = () => controller.addTransaction({ from: SENDER, to: RECIPIENT }, { networkClientId: 'mainnet' });
    await add();
    const { transactionMeta } = await add();
    await vi.advanceTimersByTimeAsync(0);
    expect(read(transactionMeta.id)?.gasFeeEstimatesLoaded).toBe(true);
    controller.destroy();
  });

  it('select only a fee token that is offered', () => {
    const token = { tokenAddress: '0xabcd' } as never;
    const { controller, read } = setUp({ transactions: [createRecord({ gasFeeTokens: [token] })] });
    controller.updateSelectedGasFeeToken('1', '0xABCD');
    expect(() => controller.updateSelectedGasFeeToken('1', '0xef')).toThrow(
      'No matching gas fee token found with address - 0xef',
    );
    expect(read('1')?.selectedGasFeeToken).toBe('0xABCD');
  });
});

describe('a payment that the user cancels', () => {
  const hash: Hex = `0x${'ab'.repeat(32)}`;
  const fees = { maxFeePerGas: toWeiHex(2), maxPriorityFeePerGas: toWeiHex(1) };
  const published = createRecord({
    status: 'submitted',
    time: Date.UTC(2025, 5, 10, 11),
    hash,
    relay: { by: 'smartTransaction', time: 0, hashes: [hash] },
    txParams: { nonce: '0x0', gas: '0x5208', type: '0x2', ...fees },
  });

  it('is reported as paid when it was, though a node returns its receipt late', async () => {
    let questions = 0;
    const { controller, read } = setUp({
      transactions: [published],
      answers: {
        eth_getTransactionCount: '0x1',
        eth_getTransactionReceipt: ([asked]: [Hex]) =>
          asked === hash && ++questions > 1 ? { transactionHash: hash, blockNumber: '0x1', status: '0x1' } : null,
        eth_sendRawTransaction: ([raw]: [Hex]) => keccak256(raw),
      },
    });
    await controller.stopTransaction('1');
    const cancel = controller.state.transactions.find(({ type }) => type === 'cancel')!;
    await vi.advanceTimersByTimeAsync(10_000);
    expect([read('1')?.status, read(cancel.id)?.status]).toEqual(['confirmed', 'dropped']);
    controller.destroy();
  });

  it('stays cancelled when the cancel is sped up', async () => {
    const answers = { eth_sendRawTransaction: ([raw]: [Hex]) => keccak256(raw) };
    const { controller } = setUp({ transactions: [published], answers });
    await controller.stopTransaction('1');
    await controller.speedUpTransaction(controller.state.transactions.find(({ type }) => type === 'cancel')!.id);
    expect(controller.state.transactions.filter(({ type }) => type === 'cancel')).toHaveLength(2);
    controller.destroy();
  });
});

it('no payment waits behind one that a relay has given up, also after the clock was set back', async () => {
  const relay = { by: 'smartTransaction' as const, time: Date.now() + 86_400_000, hashes: [] };
  const { controller } = setUp({
    transactions: [createRecord({ status: 'signed', relay, txParams: { nonce: '0x0' } })],
    answers: { eth_getTransactionCount: '0x0' },
  });
  const locking = controller.getNonceLock(SENDER, 'mainnet');
  await vi.advanceTimersByTimeAsync(10_000);
  const { nextNonce, releaseLock } = await locking;
  releaseLock();
  expect(nextNonce).toBe(0);
  controller.destroy();
});

it('a fee takes the nonce after its payment, though a device took a minute and a half to sign that one', async () => {
  const hash: Hex = `0x${'ab'.repeat(32)}`;
  let count = '0x5';
  const { controller, signTransaction } = setUp({
    transactions: [createRecord({ status: 'submitted', hash, txParams: { nonce: '0x5' } })],
    answers: {
      // Many nodes do not count what is pending.
      eth_getTransactionCount: () => count,
      eth_getTransactionReceipt: ([asked]: [Hex]) =>
        asked === hash && count === '0x6' ? { transactionHash: hash, blockNumber: '0x1', status: '0x1' } : null,
      eth_sendRawTransaction: ([raw]: [Hex]) => keccak256(raw),
    },
  });
  controller.init();
  const sign = signTransaction.getMockImplementation()!;
  signTransaction.mockImplementationOnce(async (transaction) => {
    count = '0x6';
    await vi.advanceTimersByTimeAsync(90_000);
    return sign(transaction);
  });
  const params = { from: SENDER, to: RECIPIENT, gas: '0x5208', gasPrice: toWeiHex(2) } as const;
  for (const type of ['simpleSend', 'gasPayment'] as const) {
    const options = { networkClientId: 'mainnet', requireApproval: false, type };
    await (await controller.addTransaction(params, options)).result;
  }
  expect(controller.state.transactions.map(({ txParams }) => txParams.nonce)).toEqual(['0x5', '0x6', '0x7']);
  controller.destroy();
});

it('no payment is queued behind one of an earlier run that may never have been sent', async () => {
  let isSilent = true;
  let count = '0x0';
  const look = () => {
    if (isSilent) throw new Error('The network is away');
    return null;
  };
  const { controller, read } = setUp({
    transactions: [createRecord({ status: 'signed', hash: '0xab', txParams: { nonce: '0x0' } })],
    answers: {
      eth_getTransactionCount: () => count,
      eth_getTransactionReceipt: look,
      eth_getTransactionByHash: look,
    },
  });
  controller.init();
  await vi.advanceTimersByTimeAsync(70_000);
  const refused = expect(controller.getNonceLock(SENDER, 'mainnet')).rejects.toThrow('still being looked for');
  await vi.advanceTimersByTimeAsync(10_000);
  await refused;

  const readNext = async () => {
    const locking = controller.getNonceLock(SENDER, 'mainnet');
    await vi.advanceTimersByTimeAsync(10_000);
    const { nextNonce, releaseLock } = await locking;
    releaseLock();
    return nextNonce;
  };
  // The chain has used the nonce, so no payment can get stuck behind it.
  count = '0x1';
  expect(await readNext()).toBe(1);
  count = '0x0';
  isSilent = false;
  expect(await readNext()).toBe(0);
  expect(read('1')?.status).toBe('failed');
  controller.destroy();
});

it('signs forms of one transaction with one nonce, and refuses the same set while it runs', async () => {
  const { controller, signTransaction } = setUp({ answers: { eth_getTransactionCount: '0x5' } });
  const forms = [1, 2].map(
    (gwei) => ({ ...createRecord().txParams, gas: '0x5208', gasPrice: toWeiHex(gwei), chainId: '0x1' }) as const,
  );
  const [signed, refused] = await Promise.all([
    controller.approveTransactionsWithSameNonce(forms.map((form) => ({ ...form }))),
    controller.approveTransactionsWithSameNonce(forms.map((form) => ({ ...form }))),
  ]);
  expect(signed).toHaveLength(2);
  expect(refused).toBe('');
  expect(signTransaction.mock.calls.map(([transaction]) => (transaction as { nonce: number }).nonce)).toEqual([5, 5]);
  expect(await controller.approveTransactionsWithSameNonce()).toBe('');
  // The lock is free again.
  (await controller.getNonceLock(SENDER, 'mainnet')).releaseLock();
});

it.each([
  { network: 'Base', chainId: '0x2105', fee: '0x64' },
  { network: 'Scroll', chainId: '0x82750', fee: '0x64' },
  // The oracle's fee times the token ratio, and the operator's fee.
  { network: 'Mantle', chainId: '0x1388', fee: '0x2774' },
  { network: 'Ethereum', chainId: '0x1', fee: undefined },
  { network: 'a rollup that the user has added', chainId: '0x82', fee: '0x64' },
  { network: 'another added network', chainId: '0x309', fee: undefined },
] as const)('knows what $network charges for its layer 1', async ({ chainId, fee }) => {
  const eth_getCode = chainId === '0x309' ? '0x' : '0x60';
  const { controller } = setUp({ answers: { eth_call: `0x${'64'.padStart(64, '0')}`, eth_getCode } });
  const transactionParams = { from: SENDER, to: RECIPIENT, gas: '0x5208', gasPrice: '0x1' } as const;
  expect(await controller.getLayer1GasFee({ chainId, transactionParams })).toBe(fee);
});

it('wipes only the requested transactions', () => {
  const other = '0x9999999999999999999999999999999999999999';
  const received = { type: 'incoming', txParams: { from: other, to: SENDER } } as const;
  const transactions = [
    createRecord({ id: 'sent' }),
    createRecord({ id: 'received', ...received }),
    createRecord({ id: 'of another', txParams: { from: other, to: SENDER } }),
    createRecord({ id: 'elsewhere', chainId: '0x89' }),
  ];
  const idsAfter = (filter?: { address?: string; chainId?: string }) => {
    const { controller } = setUp({ transactions });
    controller.wipeTransactions(filter);
    return controller.state.transactions.map(({ id }) => id).sort();
  };
  expect(idsAfter({ address: account.address })).toEqual(['of another']);
  expect(idsAfter({ address: account.address, chainId: '0x1' })).toEqual(['elsewhere', 'of another']);
  expect(idsAfter({ chainId: '0x1' })).toEqual(['elsewhere']);
  expect(idsAfter()).toEqual([]);
});

it('keeps what is on its way if asked to, so that it can be followed or sped up, and lists the step of a wiped payment', () => {
  const nonce = (number: number) => ({ txParams: { nonce: `0x${number}` as const } });
  const { controller } = setUp({
    transactions: [
      createRecord({ id: 'finished', status: 'confirmed', ...nonce(0) }),
      createRecord({ id: 'waiting', status: 'submitted', ...nonce(1) }),
      createRecord({ id: 'at a relay', status: 'signed', relay: { by: 'pay', time: 1 }, ...nonce(2) }),
      createRecord({ id: 'carried by a service', status: 'signed', relay: { by: 'pay', isHandedOver: true, time: 1 } }),
      createRecord({ id: 'its approval', status: 'confirmed', paysFor: 'carried by a service' }),
      createRecord({ id: 'at a slow node', status: 'signed', ...nonce(4) }),
      createRecord({ id: 'without a nonce', status: 'submitted' }),
      createRecord({ id: 'open order', status: 'submitted' }),
      createRecord({ id: 'step', status: 'submitted', paysFor: 'at a relay', ...nonce(3) }),
    ],
  });
  controller.wipeTransactions({ address: account.address, keepsSubmitted: true, keptIds: ['open order'] });
  expect(controller.state.transactions.map(({ id, paysFor }) => [id, paysFor]).sort()).toEqual([
    ['at a slow node', undefined],
    ['carried by a service', undefined],
    ['its approval', 'carried by a service'],
    ['open order', undefined],
    ['step', undefined],
    ['waiting', undefined],
  ]);
});

it('takes a custodian’s status, but does not let it change a final one', () => {
  const { controller, events, read } = setUp({
    transactions: [createRecord({ status: 'submitted', submittedTime: 1 })],
  });
  controller.updateCustodialTransaction({ transactionId: '1', hash: '0xab' });
  expect(read('1')?.submittedTime).toBe(Date.now());
  expect(events).toEqual([]);
  controller.updateCustodialTransaction({ transactionId: '1', status: 'failed', errorMessage: 'Refused' });
  expect(read('1')?.error?.message).toBe('Refused');
  expect(events).toEqual(['Finished']);
  expect(() => controller.updateCustodialTransaction({ transactionId: '1', status: 'confirmed' })).toThrow(
    'Cannot update custodial transaction with status: confirmed',
  );
});
