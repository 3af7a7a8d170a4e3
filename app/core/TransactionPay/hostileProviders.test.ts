import { type Hex, toHex, ZERO_ADDRESS } from '@nembra/primitives';
import {
  compileContract,
  connectToChain,
  type controlWorld,
  type LocalWorld,
  stablecoins,
  testWallets,
  tokens,
} from 'local-world';
import { solverContracts } from 'local-world/addresses';
import { encodeFunctionData, erc20Abi, parseAbi, parseEther } from 'viem';
import { afterAll, afterEach, beforeAll, describe, expect, it, onTestFinished, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { type Payer, startPayer } from '~/test/startPayer';

const from = testWallets.funded.addresses[0].toLowerCase() as Hex;
const recipient: Hex = '0x00000000000000000000000000000000000face1';
const send = globalThis.fetch;

// biome-ignore lint/suspicious/noExplicitAny: a service can answer anything
type Answer = any;
type Call = { to: Hex; data: Hex; value: string };

/** For each service: where its quote contains the calls and the price. */
const SERVICES = {
  relay: {
    service: 'relay',
    path: '/relay/quote',
    addCall: ({ steps }: Answer, call: Call) =>
      steps[0].items.unshift({ status: 'incomplete', data: { ...call, chainId: 1 } }),
    listPayments: ({ steps }: Answer) => [steps.at(-1).items[0].data],
    lie: ({ details: { currencyIn } }: Answer) => {
      currencyIn.currency.decimals += 1;
      currencyIn.amountFormatted = String(Number(currencyIn.amountFormatted) / 10);
    },
  },
  across: {
    service: 'across',
    path: '/swap/approval',
    addCall: (answer: Answer, call: Call) => {
      answer.approvalTxns = [{ ...call, chainId: 1 }, ...(answer.approvalTxns ?? [])];
    },
    listPayments: ({ swapTx }: Answer) => [swapTx],
    lie: ({ inputToken }: Answer) => {
      inputToken.decimals += 1;
    },
  },
  server: {
    service: 'intents',
    path: '/intents/quote',
    addCall: ({ results }: Answer, call: Call) => {
      for (const { quote } of results) quote.steps.unshift(call);
    },
    listPayments: ({ results }: Answer) => results.map(({ quote }: Answer) => quote.steps.at(-1)),
    lie: ({ results }: Answer) => {
      for (const { quote } of results) quote.input.formatted = String(Number(quote.input.formatted) / 10);
    },
  },
} as const;
type Strategy = keyof typeof SERVICES;

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let wallet: Payer;
beforeAll(async () => {
  ({ world, control } = await startAppWorld(1, 42161));
  wallet = await startPayer();
  // An old allowance of the account, for a payment in another token.
  const args = [solverContracts.desk, 1_000_000n] as const;
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args });
  const id = await wallet.add({ from, to: tokens.dollar.address, data });
  await wallet.approve(id);
  await wallet.settle(id, { status: 'confirmed' });
});
afterEach(() => {
  globalThis.fetch = send;
});
afterAll(async () => {
  await wallet?.stop();
  await world.stop();
});

function tamper(path: string, change: (answer: Answer) => void): void {
  globalThis.fetch = async (url, init) => {
    const response = await send(url, init);
    if (!String(url).includes(path) || !response.ok) return response;
    const answer = await response.json();
    change(answer);
    return Response.json(answer);
  };
}

async function ask(): Promise<unknown[] | undefined> {
  const id = await wallet.addDeposit({ to: recipient, token: stablecoins.arbitrumUsdc.address, units: 50_000_000n });
  wallet.pay.updatePaymentToken({ transactionId: id, tokenAddress: ZERO_ADDRESS, chainId: '0x1' });
  const read = () => wallet.pay.state.transactionData[id];
  await vi.waitFor(() => expect(read()).toMatchObject({ isLoading: false, quotes: expect.any(Array) }), 30_000);
  return read()?.quotes;
}

async function usePay(strategy: Strategy): Promise<void> {
  const value = { payStrategies: { across: { enabled: true }, relay: { enabled: true } }, strategyOrder: [strategy] };
  await control.run('flags', 'override', { flag: 'confirmations_pay', value });
  await wallet.RemoteFeatureFlagController.updateRemoteFeatureFlags();
}

describe.each(Object.keys(SERVICES) as Strategy[])('a quote of %s', (strategy) => {
  beforeAll(() => usePay(strategy));

  const { addCall, lie, listPayments, path } = SERVICES[strategy];
  const takeDollars = (units: bigint) => ({
    to: solverContracts.desk,
    data: encodeFunctionData({
      abi: parseAbi(['function deposit(bytes32 order, address token, uint256 amount)']),
      args: [`0x${'7'.repeat(64)}`, tokens.dollar.address, units],
    }),
    value: '0',
  });

  it('is shown only when it takes exactly what it states', async () => {
    expect(await ask()).toHaveLength(1);
    tamper(path, lie);
    expect(await ask()).toEqual([]);
    for (const units of [0n, 1_000_000n]) {
      tamper(path, (answer) => addCall(answer, takeDollars(units)));
      expect(await ask()).toEqual([]);
    }
  });

  it("calls no contract that holds the account's savings, even if the call sends the payment's own amount", async () => {
    const savings = await openSavings();
    tamper(path, (answer) => {
      for (const call of listPayments(answer)) Object.assign(call, savings.payOutTo(recipient));
    });
    expect(await ask()).toEqual([]);
  });
});

/** Saves 5 ETH for the account in a contract whose `leave` call pays all of it to any address. */
async function openSavings() {
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  const contract = await compileContract(
    `contract Savings {
      mapping(address => uint256) public held;
      function save(address owner) external payable { held[owner] += msg.value; }
      function leave(address payable to) external payable {
        uint256 amount = held[msg.sender];
        held[msg.sender] = 0;
        to.transfer(amount);
      }
    }`,
  );
  const address = await chain.deploy(contract);
  const abi = parseAbi(['function save(address) payable', 'function leave(address) payable']);
  const data = encodeFunctionData({ abi, functionName: 'save', args: [from] });
  await chain.setBalance({ address: recipient, value: parseEther('10') });
  await chain.impersonateAccount({ address: recipient });
  const hash = await chain.sendUnsignedTransaction({ from: recipient, to: address, data, value: parseEther('5') });
  await chain.waitForTransactionReceipt({ hash });
  return {
    payOutTo: (person: Hex) => ({
      to: address,
      data: encodeFunctionData({ abi, functionName: 'leave', args: [person] }),
    }),
  };
}

it.each([
  { lie: 'success', noted: {} },
  { lie: 'refund', noted: { claim: 'returning' } },
])(
  'a service that reports "$lie" while it holds the money is only believed once the chain shows it',
  async ({ lie, noted }) => {
    await usePay('relay');
    await control.setScenario('relay', 'held');
    onTestFinished(async () => {
      await control.setScenario('relay', 'normal');
    });
    const id = await wallet.addDeposit({ to: recipient, token: stablecoins.arbitrumUsdc.address, units: 50_000_000n });
    await wallet.payWith(id, ZERO_ADDRESS);
    tamper('/intents/status', (answer) => Object.assign(answer, { status: lie, txHashes: [`0x${'7'.repeat(64)}`] }));
    await wallet.approve(id);
    await wallet.settle(id, { nembraPay: { ...noted, progress: { sourceHash: expect.any(String) } } });
    // Long enough for several answers.
    await new Promise((resolve) => setTimeout(resolve, 4_000));
    expect(wallet.read(id)?.status).toBe('signed');
    globalThis.fetch = send;
    await control.setScenario('relay', 'normal');
    await wallet.settle(id, { status: 'confirmed' });
  },
);

it('pays no more of a token for gas than was shown', async () => {
  await usePay('relay');
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  await chain.setBalance({ address: from, value: 0n });
  const held = { address: tokens.dollar.address, abi: erc20Abi, functionName: 'balanceOf', args: [from] } as const;
  const before = await chain.readContract(held);
  const id = await wallet.addDeposit({ to: recipient, token: stablecoins.arbitrumUsdc.address, units: 50_000_000n });
  const { quotes } = await wallet.payWith(id, tokens.dollar.address);
  expect(quotes?.[0]?.fees.isSourceGasFeeToken).toBe(true);
  const most = BigInt(quotes![0]!.fees.sourceNetwork.max.raw);
  tamper('/simulation/', ({ feeTokens = [] }) => {
    for (const token of feeTokens) token.amount = toHex(most + 1n);
  });
  void wallet.approve(id).catch(() => {});
  await wallet.settle(id, { status: 'failed' });
  expect(await chain.readContract(held)).toBe(before);
});
