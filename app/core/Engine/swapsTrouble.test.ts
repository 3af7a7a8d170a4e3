import { setTimeout as wait } from 'node:timers/promises';
import type { QuoteResponse } from '@nembra/bridge-controller';
import { ZERO_ADDRESS } from '@nembra/primitives';
import { connectToChain, stablecoins, testWallets, tokens } from 'local-world';
import { formatEther, parseEther } from 'viem';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { startTrader, type Trader } from '~/test/startTrader';

const { usdc, arbitrumUsdc } = stablecoins;

let trader: Trader;
beforeAll(async () => {
  trader = await startTrader();
});
beforeEach(() => {
  for (const method of ['log', 'error', 'warn'] as const) vi.spyOn(console, method).mockReturnValue();
  return trader.begin();
});
afterEach(async () => {
  await trader.end();
  await trader.control.setScenario('bridge', 'normal');
});
afterAll(() => trader.stop());

const controller = () => trader.Engine.context.BridgeStatusController;
const submit = (quote: QuoteResponse) => controller().submitTx(trader.wallet, quote, false);
const pick = (quotes: QuoteResponse[], provider: string) => {
  const quote = quotes.find(({ quote: { bridgeId } }) => bridgeId === provider);
  if (!quote) throw new Error(`Only ${quotes.map((one) => one.quote.bridgeId)} have quoted`);
  return quote;
};
const statuses = () => trader.history().map(({ status }) => status.status);
const ended = () => expect.poll(statuses, { timeout: 40_000 });

const coinToUsdc = { srcTokenAddress: ZERO_ADDRESS, destTokenAddress: usdc.address };
const coinToArbitrum = {
  srcTokenAddress: ZERO_ADDRESS,
  srcTokenAmount: String(parseEther('0.1')),
  destTokenAddress: arbitrumUsdc.address,
  destChainId: '0xa4b1',
};

describe('a trade', () => {
  it('sends along the coins that a relayer charges for a token, and no more', async () => {
    await trader.chain().mint({ token: usdc.address, to: trader.wallet, amount: 40_000_000n });
    const request = { ...coinToArbitrum, srcTokenAddress: usdc.address, srcTokenAmount: '40000000' };
    const quote = pick(await trader.quote(request), 'causeway');
    const block = await trader.chain().getBlockNumber();
    const before = [await trader.balanceOf(usdc.address), await trader.balanceOf(ZERO_ADDRESS)] as const;
    await submit(quote);
    await ended().toEqual(['COMPLETE']);
    expect(before[0] - (await trader.balanceOf(usdc.address))).toBe(40_000_000n);
    const coins = before[1] - (await trader.balanceOf(ZERO_ADDRESS)) - (await trader.readSent(block)).gas;
    expect(quote.relayerFee?.amount).toBe(formatEther(coins));
  });

  it.each([
    { change: 'speedUpTransaction', end: 'COMPLETE' },
    { change: 'stopTransaction', end: 'FAILED' },
  ] as const)('to another chain follows its replacement: $change', async ({ change, end }) => {
    const quote = pick(await trader.quote(coinToArbitrum), 'ferry');
    const before = await trader.balanceOf(arbitrumUsdc.address, 42161);
    onTestFinished(async () => void (await trader.control.setBlocks({ chainId: 1, blocks: 'instant' })));
    await trader.control.setBlocks({ chainId: 1, blocks: 'manual' });
    const { id } = await submit(quote);
    await trader.Engine.context.TransactionController[change](id);
    await trader.chain().mine({ blocks: 1 });
    await trader.control.setBlocks({ chainId: 1, blocks: 'instant' });
    await ended().toEqual([end]);
    const arrived = (await trader.balanceOf(arbitrumUsdc.address, 42161)) - before;
    expect(String(arrived)).toBe(end === 'COMPLETE' ? quote.quote.destTokenAmount : '0');
  });

  it('whose gas is sponsored takes nothing but its amount', async () => {
    const monad = connectToChain({ worldUrl: trader.world.url, chainId: 143 });
    const before = await monad.getBalance({ address: trader.wallet });
    const request = { ...coinToArbitrum, srcChainId: '0x8f', srcTokenAmount: String(parseEther('5')) };
    await submit(pick(await trader.quote({ ...request, gasIncluded7702: true }), 'ferry'));
    await ended().toEqual(['COMPLETE']);
    expect(before - (await monad.getBalance({ address: trader.wallet }))).toBe(parseEther('5'));
  });

  it('whose order was refused is still reported when it is filled', async () => {
    await trader.chain().mint({ token: usdc.address, to: trader.wallet, amount: 8_000_000n });
    const request = { srcTokenAddress: usdc.address, destTokenAddress: tokens.dollar.address };
    const quote = pick(await trader.quote({ ...request, srcTokenAmount: '8000000' }), 'lockkeeper');
    const send = globalThis.fetch;
    onTestFinished(() => {
      globalThis.fetch = send;
    });
    globalThis.fetch = async (url, init) => {
      const answer = await send(url, init);
      return String(url).endsWith('/submitOrder') ? new Response('{}', { status: 409 }) : answer;
    };
    await submit(quote);
    await ended().toEqual(['COMPLETE']);
  });

  it('is not sent after its approval has failed', async () => {
    const request = { srcTokenAddress: tokens.coin.address, destTokenAddress: usdc.address };
    const quote = pick(await trader.quote({ ...request, srcTokenAmount: String(parseEther('10')) }), 'quayside');
    const block = await trader.chain().getBlockNumber();
    const { approval } = quote as { approval: { gasLimit: number } };
    const starved = { ...quote, approval: { ...approval, gasLimit: 25_000 } } as QuoteResponse;
    await expect(submit(starved)).rejects.toThrow('Approval transaction did not confirm');
    expect((await trader.readSent(block)).count).toBe(1);
    expect(statuses()).toEqual(['FAILED']);
  });
});

describe('between approval and trade', () => {
  it.each([
    { change: 'a lock', sent: 1, end: 'FAILED', amount: '11' },
    { change: 'another account', sent: 2, end: 'COMPLETE', amount: '12' },
  ])('$change leaves a swap $end, paid by the account it was asked for', async ({ change, sent, end, amount }) => {
    const { AccountTreeController, KeyringController, MultichainAccountService } = trader.Engine.context;
    const request = { srcTokenAddress: tokens.coin.address, destTokenAddress: usdc.address };
    const quote = pick(await trader.quote({ ...request, srcTokenAmount: String(parseEther(amount)) }), 'quayside');
    const block = await trader.chain().getBlockNumber();
    const submission = submit(quote).catch(() => undefined);
    await expect.poll(async () => (await trader.readSent(block)).count).toBe(1);
    if (change === 'a lock') {
      await KeyringController.setLocked();
      await submission;
      await KeyringController.submitPassword(testWallets.funded.password);
    } else {
      const entropySource = KeyringController.state.keyrings[0]!.metadata.id;
      await MultichainAccountService.createNextMultichainAccountGroup({ entropySource });
      const groups = Object.values(AccountTreeController.state.accountTree.wallets).flatMap((one) =>
        Object.keys(one.groups),
      );
      AccountTreeController.setSelectedAccountGroup(groups.at(-1) as `${string}/${string}`);
      expect(groups).toHaveLength(2);
    }
    await ended().toEqual([end]);
    expect((await trader.readSent(block)).count).toBe(sent);
  });
});

describe('after the app was killed', () => {
  const sale = { srcTokenAddress: tokens.coin.address, destTokenAddress: ZERO_ADDRESS };

  it.each([
    { moment: 'before the approval', time: 1, when: 'before', sent: 0, amount: '10', end: 'FAILED' },
    { moment: 'between approval and trade', time: 2, when: 'before', sent: 1, amount: '20', end: 'FAILED' },
    { moment: 'right after the trade', time: 2, when: 'after', sent: 2, amount: '30', end: 'COMPLETE' },
  ] as const)('$moment, a swap ends as the chain has it, and nothing is sent again', async (kill) => {
    // More than the allowance that the previous trade has left.
    const quote = pick(await trader.quote({ ...sale, srcTokenAmount: String(parseEther(kill.amount)) }), 'quayside');
    const block = await trader.chain().getBlockNumber();
    await trader.killDuring(() => submit(quote), { request: /eth_sendRawTransaction/, ...kill });
    await ended().toEqual([kill.end]);
    expect((await trader.readSent(block)).count).toBe(kill.sent);
  });

  it('right after an order was posted, it is filled and reported', async () => {
    const request = { srcTokenAddress: tokens.dollar.address, destTokenAddress: usdc.address };
    const quote = pick(await trader.quote({ ...request, srcTokenAmount: '9000000' }), 'lockkeeper');
    const before = await trader.balanceOf(tokens.dollar.address);
    await trader.killDuring(() => submit(quote), { request: /"signature"/, when: 'after', time: 1 });
    await ended().toEqual(['COMPLETE']);
    expect(before - (await trader.balanceOf(tokens.dollar.address))).toBe(9_000_000n);
  });

  it('while a relay has a batch of sales, each sale is reported, and the batch is sent once', async () => {
    const sales = [
      { srcTokenAddress: tokens.coin.address, srcTokenAmount: String(parseEther('15')) },
      { srcTokenAddress: tokens.dollar.address, srcTokenAmount: '25000000' },
    ];
    const quotes = await trader.quote(...sales.map((sale) => ({ ...sale, destTokenAddress: usdc.address })));
    const quoteResponses = sales.map(({ srcTokenAddress }) =>
      pick(
        quotes.filter(({ quote }) => quote.srcAsset.address === srcTokenAddress.toLowerCase()),
        'quayside',
      ),
    );
    const accountAddress = trader.wallet;
    const details = { walletAddress: accountAddress, gasIncluded: false, gasIncluded7702: true };
    await trader.Engine.context.BridgeController.updateBatchSellTrades(quoteResponses, details);
    const read = () => Promise.all(sales.map((sale) => trader.balanceOf(sale.srcTokenAddress)));
    const before = await read();
    const sell = () => controller().submitBatchSell({ accountAddress, quoteResponses });
    await trader.killDuring(sell, { request: /eth_sendRelayTransaction/, when: 'after', time: 1 });
    await ended().toEqual(['COMPLETE', 'COMPLETE']);
    const after = await read();
    expect(before.map((held, index) => String(held - after[index]!))).toEqual(sales.map((sale) => sale.srcTokenAmount));
  });
});

describe('quotes', () => {
  const bridge = () => trader.Engine.context.BridgeController;
  const countAsked = async () =>
    (await trader.control.readRequests('bridge')).filter(({ path }) => path?.startsWith('/getQuote')).length;

  it.each([
    { end: 'a stop', leave: () => bridge().stopPollingForQuotes() },
    { end: 'a reset', leave: () => bridge().resetState() },
    { end: 'a lock', leave: () => trader.Engine.context.KeyringController.setLocked() },
  ])('are not requested after $end', async ({ leave }) => {
    const flag = { flag: 'bridgeConfigV2', value: { refreshRate: 1000 } };
    await trader.control.run('flags', 'override', flag);
    await trader.Engine.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
    const before = await countAsked();
    await trader.quote({ ...coinToUsdc, srcTokenAmount: '5000000000000000' });
    await expect.poll(countAsked).toBeGreaterThan(before + 1);
    await leave();
    const asked = await countAsked();
    await wait(2500);
    expect(await countAsked()).toBe(asked);
    await trader.control.run('flags', 'forgetOverrides', {});
  });

  it('that come late are not shown for a newer request', async () => {
    await trader.control.setScenario('bridge', 'slow');
    const late = trader.quote({ ...coinToUsdc, srcTokenAmount: '1000000000000000' });
    await expect.poll(() => bridge().state.quotesLoadingStatus).toBe('loading');
    await trader.control.setScenario('bridge', 'normal');
    const shown = await trader.quote({ ...coinToUsdc, srcTokenAmount: '2000000000000000' });
    await late;
    await wait(4000);
    expect(bridge().state.quotes).toEqual(shown);
    expect(new Set(shown.map((quote) => quote.sentAmount?.amount))).toEqual(new Set(['0.002']));
  });

  it.each([
    { scenario: 'one-invalid', providers: ['millrace', 'lockkeeper'] },
    { scenario: 'breaks-off', providers: ['quayside', 'millrace', 'lockkeeper'] },
  ])('that are $scenario do not affect the others', async ({ scenario, providers }) => {
    await trader.control.setScenario('bridge', scenario);
    const sale = { srcTokenAddress: tokens.coin.address, destTokenAddress: usdc.address };
    const quotes = await trader.quote({ ...sale, srcTokenAmount: String(parseEther('10')) });
    expect(quotes.map(({ quote }) => quote.bridgeId)).toEqual(providers);
  });
});
