import { controlWorld, payOnEthereum, testWallets } from 'local-world';
import { expect, it } from 'vitest';
import { homeScreen } from '../drivers/home';
import { setStage } from '../support/openApp';
import { importWallet } from '../support/setUpWallet';

it('counts all that a restored phrase owns, also at venues where this phone has never been', async () => {
  const { world, openPhone } = await setStage();
  const control = controlWorld(world.url);
  const wallet = testWallets.new;
  const [address] = wallet.addresses;
  await payOnEthereum({ worldUrl: world.url, address });
  await control.run('hyperliquid', 'credit', { wallet: address, dollars: '250' });
  await control.run('polymarket', 'makeSafeUser', { owner: address, dollars: '120' });

  const page = await openPhone();
  await importWallet(page, wallet);
  const { total } = homeScreen(page);
  const readTotal = async () => {
    // The home does not ask the exchange while a sheet is open. The hover triggers the handler that closes the sheet
    // about pushes.
    await total.hover();
    return total.innerText();
  };
  // 5 ETH and 1,000 LUSD, and the money at the perps exchange and at the prediction venue.
  await expect.poll(readTotal, { timeout: 60_000 }).toBe('$13,870.00');
});
