/*
 * Runs the wallet home and the token page in a browser against a local chain, and checks that a
 * payment shows on both within a short limit. The setup goes in steps: choose the paying account,
 * sign in, wait for the gateway to know its address, then wait for the first balance. Only after
 * that are payments sent, so the short limit measures the update and not the start-up.
 */
import { BANK } from 'local-world/addresses';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { parseEther } from 'viem';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { getAssetTestId } from '~/components/UI/Tokens';
import { Engine } from '~/core/Engine';
import { WalletView } from '~/screens/Wallet';
import { HOME_TABLES } from '~/tables/home';
import { addPayingAccount } from '~/test/addPayingAccount';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { TOKEN_DETAILS_SCREENS } from './routes';
import { TokenOverviewSelectorsIDs as ids } from './testIds';

const SOON = { timeout: 40_000 };
/** A pushed update takes about two seconds on an idle machine; polls are slower than this limit. */
const AT_ONCE = { timeout: 12_000 };

it('shows a payment on the home, on the token page and in its activity without waiting for a poll', async () => {
  const home = { home: WalletView, tables: { home: () => HOME_TABLES } };
  await renderFeature({ ...home, screens: TOKEN_DETAILS_SCREENS }, testWallets.new);
  const { chain, from } = await addPayingAccount();
  const { AccountsController, AuthenticationController, ClientController } = Engine.context;
  AccountsController.setSelectedAccount(AccountsController.getAccountByAddress(from)!.id);
  const signIn = () => AuthenticationController.performSignIn().catch(() => undefined);
  // One attempt may fail, so its error is swallowed and the poll signs in again until the
  // controller reports success.
  await expect.poll(() => signIn().then(() => AuthenticationController.isSignedIn()), SOON).toBe(true);
  const readLines = () => controlWorld(worldUrl).run('gateway', 'readLines', {});
  // Waits until the gateway's lines contain the account in lower case, which is why the address is
  // converted before the comparison.
  await expect.poll(async () => JSON.stringify(await readLines()), SOON).toContain(from.toLowerCase());
  const row = page.getByTestId(getAssetTestId('ETH')).first();
  await expect.element(row, SOON).toHaveTextContent('2.5 ETH');
  ClientController.setUiOpen(false);

  // Mines the block itself, so the payment is on the chain before the expectation starts its
  // clock.
  const pay = async (coins: string) => {
    await chain.sendTransaction({ account: BANK, to: from, value: parseEther(coins), chain: null });
    await chain.mine({ blocks: 1 });
  };
  await pay('1');
  await expect.element(row, AT_ONCE).toHaveTextContent('3.5 ETH');

  await row.click();
  const screen = page.getByTestId(ids.CONTAINER);
  // The first payment was made before this page opened, so it may come from a normal load; the
  // second one, 3.5 + 0.25 = 3.75, must reach a page that is already open.
  await expect.element(screen, SOON).toHaveTextContent(/\+1 ETH/);
  await pay('0.25');
  await expect.element(page.getByTestId(ids.BALANCE), AT_ONCE).toHaveTextContent('3.75 ETH');
  await expect.element(screen, AT_ONCE).toHaveTextContent(/\+0\.25 ETH/);
});
