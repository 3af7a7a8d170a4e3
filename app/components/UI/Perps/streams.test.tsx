import { Text } from '@nembra/design-system';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { useRef } from 'react';
import { useSelector } from 'react-redux';
import { expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import { DAY, SECOND } from '~/constants/time';
import { Engine } from '~/core/Engine';
import { PerpsConnectionManager } from '~/core/Perps';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { renderScreen } from '~/test/renderScreen';
import { selectNewAccount } from '~/test/selectNewAccount';
import { startSignedInWallet } from '~/test/startWallet';
import { worldUrl } from '~/test/worldUrl';
import { usePerpsLivePositions, usePerpsLivePrices, usePerpsSlice } from './index';

const exchange = (command: string, input: object) =>
  controlWorld(worldUrl).run('hyperliquid', command as never, input as never);

function Row({ symbol }: { symbol: string }) {
  const prices = usePerpsLivePrices({ symbols: [symbol] });
  const drawn = useRef(0);
  drawn.current++;
  return <Text testID={symbol}>{`${Math.round(Number(prices[symbol]?.price))} ${drawn.current}`}</Text>;
}

const drawn: string[] = [];
function Positions() {
  const address = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  const { positions } = usePerpsLivePositions();
  drawn.push(`${address} ${positions.map(({ symbol }) => symbol)}`);
  return <Text testID="positions">{`${address} has ${positions.length}`}</Text>;
}

const Slice = () => {
  const { delta, isOld, isVisible, valueFiat } = usePerpsSlice();
  return (
    <>
      <Text testID="slice">{isVisible ? Math.round(valueFiat) : 'none'}</Text>
      <Text testID="gain">{delta ? Math.round(delta.amount) : 'unknown'}</Text>
      <Text testID="age">{isOld ? 'old' : 'new'}</Text>
    </>
  );
};

function Screen() {
  return (
    <>
      <Row symbol="ETH" />
      <Row symbol="BTC" />
      <Positions />
      <Slice />
    </>
  );
}

it("renders only what has changed, and never another account's data", async () => {
  const { store } = await startSignedInWallet(testWallets.funded);
  await exchange('openCross', { wallet: testWallets.funded.addresses[0], coin: 'SOL', size: '1' });
  await renderScreen(Screen, { store });
  onTestFinished(() => PerpsConnectionManager.disconnect());
  await PerpsConnectionManager.connect();
  const read = (testId: string) => page.getByTestId(testId).element().textContent ?? '';
  await expect.poll(() => read('positions')).toMatch(/has [1-9]/);
  await expect.poll(() => Number(read('slice'))).toBeGreaterThan(100);

  // During the start all rows may render once more; afterwards a price only renders its own row.
  let price = 3000;
  await expect
    .poll(async () => {
      const before = read('BTC');
      price += 1;
      await exchange('setPrice', { coin: 'ETH', price });
      await expect.poll(() => read('ETH')).toMatch(new RegExp(`^${price} `));
      return read('BTC') === before;
    })
    .toBe(true);

  drawn.length = 0;
  const portfolio = vi.spyOn(Engine.context.PerpsController, 'getHistoricalPortfolio');
  onTestFinished(() => portfolio.mockRestore());
  await selectNewAccount();
  const { address } = Engine.context.AccountsController.getSelectedAccount();
  await expect.poll(() => read('positions')).toBe(`${address} has 0`);
  await expect.poll(() => read('slice')).toBe('none');
  expect(drawn.filter((text) => text.startsWith(address) && text.endsWith('SOL'))).toEqual([]);
  // Without a balance, the account's past value is not requested. The balance updates within a second.
  const { PerpsController } = Engine.context;
  await expect.poll(() => PerpsController.state.accountState?.totalBalance).toBe('0');
  await new Promise((resolve) => setTimeout(resolve, 1_500));
  expect(portfolio).not.toHaveBeenCalledWith({ accountId: `eip155:1:${address}` });
  await exchange('setPrice', { coin: 'ETH', price: 2500 });
});

it('shows the balance without perps screens open, and does not count deposits as gains', async () => {
  const { store } = await startSignedInWallet(testWallets.funded);
  const yesterday = { accountValue1dAgo: '0', timestamp: Date.now() - DAY };
  const portfolio = vi.spyOn(Engine.context.PerpsController, 'getHistoricalPortfolio').mockResolvedValue(yesterday);
  // The delays before a lost answer is requested again, shortened for the test.
  const pauses = [6, 12, 24, 48].map((seconds) => seconds * SECOND);
  const { setInterval } = window;
  const timers = vi
    .spyOn(window, 'setInterval')
    .mockImplementation(((act: () => void, ms = 0) =>
      setInterval(act, pauses.includes(ms) ? ms / 100 : ms)) as typeof setInterval);
  onTestFinished(() => timers.mockRestore());
  // Late flags can replace the connection while the past balance is being read, before or during the request for
  // deposits.
  const renewLine = () => void PerpsConnectionManager.reconnectWithNewContext({ force: true });
  for (const interrupt of [renewLine, () => setTimeout(renewLine)]) {
    portfolio.mockImplementationOnce(async () => {
      interrupt();
      return yesterday;
    });
  }
  await renderScreen(Slice, { store });
  const root = { source: 'wallet_root_mount' } as const;
  onTestFinished(() => PerpsConnectionManager.disconnect(root));
  await PerpsConnectionManager.connect(root);
  const read = () => Number(page.getByTestId('slice').element().textContent);
  await expect.poll(read).toBeGreaterThan(100);
  const before = read();
  const readGain = () => Number(page.getByTestId('gain').element().textContent);
  await expect.poll(readGain).not.toBeNaN();
  const gain = readGain();
  // The provider's result when there was no answer. The connection stays open, so only the retry asks again.
  portfolio.mockResolvedValueOnce({ accountValue1dAgo: '0', timestamp: 0 });
  await exchange('credit', { wallet: testWallets.funded.addresses[0], dollars: '500' });
  await expect.poll(read).toBeGreaterThan(before + 400);
  await expect.poll(() => Math.abs(readGain() - gain)).toBeLessThan(100);

  // For an account younger than a day the exchange has answered, so there is no early retry.
  portfolio.mockClear().mockResolvedValue({ accountValue1dAgo: '500', timestamp: 0 });
  await exchange('credit', { wallet: testWallets.funded.addresses[0], dollars: '100' });
  await expect.element(page.getByTestId('gain')).toHaveTextContent('unknown');
  await expect.poll(() => portfolio.mock.calls.length).toBeGreaterThan(0);
  const asked = portfolio.mock.calls.length;
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(portfolio).toHaveBeenCalledTimes(asked);

  // Coins at the exchange are in yesterday's value, but not in the balance.
  for (const { accountValue, gain } of [
    { accountValue: undefined, gain: /\d/ },
    { accountValue: '9000000', gain: 'unknown' },
  ]) {
    portfolio.mockResolvedValue({ ...yesterday, accountValue });
    await exchange('credit', { wallet: testWallets.funded.addresses[0], dollars: '100' });
    await expect.element(page.getByTestId('gain')).toHaveTextContent(gain);
  }

  // While the exchange does not answer, the balance stays but is marked as outdated.
  const age = page.getByTestId('age');
  await expect.element(age).toHaveTextContent('new');
  const control = controlWorld(worldUrl);
  onTestFinished(async () => void (await control.setScenario('hyperliquid', 'normal')));
  await control.setScenario('hyperliquid', 'down');
  await control.run('world', 'dropSockets', { of: 'hyperliquid' });
  await expect.element(age).toHaveTextContent('old');
  expect(read()).toBeGreaterThan(before + 400);
});
