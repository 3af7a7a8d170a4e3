/*
 * Trades perpetuals in the app against a simulated exchange whose prices, scenario and connections
 * the tests control. The first test follows the live price through a broken connection and a
 * restart. The second moves money from Arbitrum to the exchange, through a position and back, and
 * compares the screens with the exchange's books and the token balance on the chain. Since screens
 * and books catch up at their own pace, most values are polled rather than read once.
 */
import { connectToChain, controlWorld, stablecoins, testWallets } from 'local-world';
import { erc20Abi } from 'viem';
import { expect, it } from 'vitest';
import { confirmScreen } from '../drivers/confirm';
import { homeScreen } from '../drivers/home';
import { loginScreen } from '../drivers/login';
import { perpsScreens } from '../drivers/perps';
import { setStage } from '../support/openApp';

const wallet = testWallets.funded;
/**
 * Serves both as the options of expect.poll and, by its timeout, as the default of the page.
 */
const PATIENT = { timeout: 45_000 };

it('leads from the home to a market, marks its price as old while the connection is broken, and remembers the star', async () => {
  const { world, openPhone } = await setStage();
  const control = controlWorld(world.url);
  const page = await openPhone({ wallet, isLocked: true });
  page.setDefaultTimeout(PATIENT.timeout);
  const perps = perpsScreens(page);
  // A function and not a value, because each round of polling has to read the price anew.
  const readPrice = () => perps.price.innerText();
  await loginScreen(page).unlock(wallet.password);
  await homeScreen(page).press('PERPS_BUTTON');
  await expect.poll(() => perps.balance.innerText(), PATIENT).toContain('1,000');

  await perps.search('ether');
  await perps.row('ETH').click();
  await control.run('hyperliquid', 'setPrice', { coin: 'ETH', price: 2600 });
  // Seeing a change arrive proves that the price is live before the connection is cut.
  await expect.poll(readPrice, PATIENT).toContain('2,600');
  await perps.star.click();

  // The exchange goes down before its sockets are dropped. The other way round, the app could
  // reconnect in between and never mark the price as old.
  await control.setScenario('hyperliquid', 'down');
  await control.run('world', 'dropSockets', { of: 'hyperliquid' });
  await perps.oldPrice.waitFor();
  await perps.toast.waitFor();
  // The price moves while the app is cut off, so 2,700 on the screen can only come from a
  // connection made afterwards.
  await control.run('hyperliquid', 'setPrice', { coin: 'ETH', price: 2700 });
  await control.setScenario('hyperliquid', 'normal');
  await expect.poll(readPrice, PATIENT).toContain('2,700');
  await perps.oldPrice.waitFor({ state: 'detached' });

  // The star was pressed before this reload, so it has to come back from what was stored.
  await page.reload();
  await loginScreen(page).unlock(wallet.password);
  await homeScreen(page).press('PERPS_BUTTON');
  await perps.row('ETH').click();
  await expect.poll(() => perps.star.getAttribute('aria-pressed'), PATIENT).toBe('true');
});

it('pays in, trades until the take profit is reached, and takes everything out to the last unit', async () => {
  const { world, openPhone } = await setStage();
  const control = controlWorld(world.url);
  const user = wallet.addresses[0];
  const arbitrum = connectToChain({ worldUrl: world.url, chainId: 42161 });
  // Reads the USDC balance from the chain as a bigint in the token's smallest unit, a millionth of
  // a dollar.
  const readDollars = () =>
    arbitrum.readContract({
      address: stablecoins.arbitrumUsdc.address,
      abi: erc20Abi,
      functionName: 'balanceOf',
      args: [user],
    });
  // Puts a question to the exchange directly, past the app. Answer is the caller's claim about the
  // shape of the reply; nothing checks it at run time.
  const ask = async <Answer>(type: string): Promise<Answer> => {
    const body = JSON.stringify({ type, user });
    return (await fetch(`${world.url}/hyperliquid/mainnet/info`, { method: 'POST', body })).json();
  };
  const readBooks = () =>
    ask<{ withdrawable: string; assetPositions: { position: { szi: string } }[] }>('clearinghouseState');
  /** Reads the sum of the account's two balances, because the first order merges them. */
  const readBalance = async () => {
    const spot = await ask<{ balances: { coin: string; total: string }[] }>('spotClearinghouseState');
    // An account without a USDC entry counts as holding 0.
    const dollars = spot.balances.find(({ coin }) => coin === 'USDC')?.total ?? 0;
    return Number((await readBooks()).withdrawable) + Number(dollars);
  };

  // The account is funded before the phone opens, so the deposit later on is the app's own doing.
  await control.run('hyperliquid', 'fund', { wallet: user });
  const page = await openPhone({ wallet });
  page.setDefaultTimeout(PATIENT.timeout);
  const perps = perpsScreens(page);
  await homeScreen(page).press('PERPS_BUTTON');
  await expect.poll(() => perps.balance.innerText(), PATIENT).toContain('Available');
  // Later checks are relative to these two amounts, so they do not depend on what the wallet was
  // given at first.
  const start = { dollars: await readDollars(), balance: await readBalance() };

  await perps.addFunds();
  await perps.enterAmount('100');
  await confirmScreen(page).confirm();
  await expect.poll(readBalance, PATIENT).toBe(start.balance + 100);

  await perps.search('eth');
  await perps.row('ETH').click();
  await perps.goLong('300');
  // $300 at $2,500 for one ETH makes 0.12 ETH.
  await perps.position.getByText('0.12 ETH').waitFor();
  await perps.addMargin('20');
  // Extra margin backs the position without changing its size, so half of it is still 0.06 ETH.
  await page.getByText('$20 added').waitFor();
  await perps.closeHalf();
  await perps.position.getByText('0.06 ETH').waitFor();
  // Nothing is pressed in the app after this. The new price alone has to set off the take profit
  // and close the remaining 0.06 ETH.
  await control.run('hyperliquid', 'setPrice', { coin: 'ETH', price: 2750 });
  await perps.position.waitFor({ state: 'detached' });
  expect((await readBooks()).assetPositions).toEqual([]);

  const fills = await ask<{ closedPnl: string; fee: string }[]>('userFills');
  // Fees are subtracted fill by fill. The half closed near $2,500 earns about nothing, while the
  // rest gains up to 0.06 × 250 = $15, so the limit of 5 leaves room for fees.
  const earned = fills.reduce((sum, { closedPnl, fee }) => sum + Number(closedPnl) - Number(fee), 0);
  expect(earned).toBeGreaterThan(5);
  const balance = await readBalance();
  // Sums of decimal fractions are not exact in floating point, so the match is to five decimal
  // places.
  expect(balance).toBeCloseTo(start.balance + 100 + earned, 5);
  await page.reload();
  await loginScreen(page).unlock(wallet.password);
  await homeScreen(page).press('PERPS_BUTTON');
  // Until the exchange answers, an older balance is shown, and "all" would take that amount.
  const digits = { minimumFractionDigits: 2, maximumFractionDigits: 2, roundingMode: 'floor' } as const;
  // The amount is cut off and not rounded: 2114.256 is awaited as "2,114.25". Rounded up, it would
  // promise a cent that is not there.
  const available = balance.toLocaleString('en-US', digits);
  await expect.poll(() => perps.balance.innerText(), PATIENT).toContain(available);
  await perps.withdrawAll();
  // Exactly 0, so no remainder below a cent may stay behind.
  await expect.poll(readBalance, PATIENT).toBe(0);
  await page.getByText('Withdrawal arrived').waitFor();
  // BigInt throws on a number with a fraction, and the product may have one by floating-point
  // error, hence the rounding. 2113.25 dollars become 2113250000n.
  const units = (dollars: number) => BigInt(Math.round(dollars * 1e6));
  // The deposit took 100 from the chain, and the withdrawal returns the balance less one dollar.
  await expect.poll(readDollars, PATIENT).toBe(start.dollars - units(100) + units(balance - 1));
  // The newest entry comes first, so the list reads backwards from the take profit to the opening.
  expect(await perps.readHistory('trades')).toEqual(['Take profit', 'Closed long', 'Opened long']);
  // The two newest entries belong to this test. The earlier ones may hold the funding, but no
  // second withdrawal or deposit of 100.
  const [withdrawal, deposit, ...before] = await perps.readHistory('money');
  expect([withdrawal, deposit]).toEqual([expect.stringMatching(/^Withdrew 2113\./), 'Added 100 USDC']);
  expect(before.join()).not.toMatch(/Withdrew|Added 100 USDC/);
});
