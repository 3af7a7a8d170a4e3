/*
 * Two flows on the home screen, each with a stage of its own. The first mints tokens on the chain,
 * takes the networks down and up again, and follows the same balance through the home, the
 * accounts, the full token list and the hiding of amounts and of a token. The second starts from
 * an edited state file and reloads between the first steps and the slides, to see that progress
 * and dismissals last. Both wait for the phone's files before they reload, since a reload keeps
 * just what has been written.
 */
import { connectToChain, controlWorld, networks, testWallets, tokens } from 'local-world';
import { expect, it } from 'vitest';
import { getAssetTestId, WalletViewSelectorsIDs } from '~/components/UI/Tokens/testIds';
import { strings } from '~/locales/i18n';
import { AccountCellIds } from '~/screens/Accounts/testIds';
import { filesOfWallet } from '~/test/filesOfWallet';
import { homeScreen } from '../drivers/home';
import { loginScreen } from '../drivers/login';
import { setStage } from '../support/openApp';
import { readPhoneFile, setPhone } from '../support/phone';

const SOON = { timeout: 60_000 };

it('shows what arrives, keeps it when the networks fail, and hides it when asked', async () => {
  const { world, openPhone } = await setStage();
  const { dollar } = tokens;
  const wallet = testWallets.new;
  const page = await openPhone({ wallet });
  const home = homeScreen(page);
  const readTotal = () => home.total.innerText();
  const comeBack = async () => {
    await setPhone(page, { appPhase: 'background' });
    await setPhone(page, { appPhase: 'active' });
  };
  await home.emptyState.waitFor(SOON);

  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  // LUSD has six decimals, so 1_250_000_000n units are the 1,250 LUSD that the row shows.
  await chain.mint({ token: dollar.address, to: wallet.addresses[0], amount: 1_250_000_000n });
  await comeBack();
  await home.row(dollar.symbol).getByText('1,250 LUSD').waitFor(SOON);
  await expect.poll(readTotal, SOON).toBe('$1,250.00');

  // The balance must be on the disk before the reload below, because with the networks down the
  // app can show just what it has stored.
  await expect.poll(() => readPhoneFile(page, 'persist-AssetsController'), SOON).toContain('"1250"');
  const control = controlWorld(world.url);
  // The chains themselves fail: if only the node provider's addresses did, the wallet would use other nodes.
  const setWorld = (scenario: string) =>
    Promise.all([
      control.setScenario('accounts', scenario),
      ...networks.map(({ chainId }) => control.setChainScenario({ network: String(chainId), scenario })),
    ]);
  await setWorld('down');
  await page.reload();
  await loginScreen(page).unlock(wallet.password);
  await home.caveat.waitFor(SOON);
  await expect
    .poll(() => home.row(dollar.symbol).getAttribute('aria-label'), SOON)
    .toMatch(/1,250 LUSD.*last known amount/);

  await setWorld('normal');
  await home.caveat.getByText(strings('homepage.try_again')).click();
  await home.caveat.waitFor({ state: 'detached', ...SOON });

  await home.openAccounts();
  await page.getByTestId(AccountCellIds.BALANCE).getByText('$1,250.00').waitFor();
  await page.goBack();

  await home.openAllTokens();
  const list = page.getByTestId(WalletViewSelectorsIDs.TOKENS_FULL_VIEW);
  // A smaller y is higher on the screen: a dollar row at 100 and a BNB row at 160 count as richest
  // first.
  const topOf = async (symbol: string) => (await list.getByTestId(getAssetTestId(symbol)).boundingBox())?.y ?? 0;
  const isRichestFirst = async () => (await topOf(dollar.symbol)) < (await topOf('BNB'));
  await expect.poll(isRichestFirst, SOON).toBe(true);
  await list.getByTestId(WalletViewSelectorsIDs.SORT_BUTTON).click();
  await expect.poll(isRichestFirst, SOON).toBe(false);
  await page.goBack();

  // The first press on the total hides the amounts. The second one below brings them back, which
  // the last check needs to read a total.
  await home.total.click();
  await expect.poll(() => home.row(dollar.symbol).innerText(), SOON).not.toContain('1,250');
  await home.total.click();

  await home.row(dollar.symbol).hover();
  // The button stays down until the dialog is there, which makes this a long press. Released
  // sooner, it would be a plain click on the row.
  await page.mouse.down();
  await page.getByRole('alertdialog').waitFor();
  await page.mouse.up();
  await page.getByRole('button', { name: strings('wallet.hide_token.confirm'), exact: true }).click();
  await page.getByText(strings('wallet.token_toast.token_hidden_title')).waitFor();
  await expect.poll(readTotal, SOON).toBe('$0.00');
});

it('goes on with the first steps where a restart has cut them off, and brings back nothing that was sent away', async () => {
  const { openPhone } = await setStage();
  const wallet = testWallets.funded;
  const root = JSON.parse((await filesOfWallet(wallet))['persist-root'] ?? '');
  // Makes the ready wallet count as one that is still to see the first steps. The file has to be
  // changed before the phone opens, as the app reads it at its start.
  root.onboarding.walletHomeOnboardingStepsEligible = true;
  const page = await openPhone({ wallet, files: { 'persist-root': JSON.stringify(root) } });
  const home = homeScreen(page);
  const restart = async () => {
    await page.reload();
    await loginScreen(page).unlock(wallet.password);
  };
  const waitUntilSaved = (fact: RegExp) => expect.poll(() => readPhoneFile(page, 'persist-root'), SOON).toMatch(fact);

  // The wallet holds money already, so the first step is done.
  await home.step.filter({ hasText: 'Step 2 of 3' }).waitFor(SOON);
  // The pattern allows any run of quotes, colons and backslashes between name and value, so it
  // fits the fact in plain JSON as well as in JSON nested as an escaped string.
  await waitUntilSaved(/stepIndex\W+1/);
  await restart();
  await home.step.filter({ hasText: 'Step 2 of 3' }).waitFor(SOON);
  await home.skipStep();
  await home.step.filter({ hasText: 'Step 3 of 3' }).waitFor();
  await home.skipStep();

  await home.slide('slide-rewards').waitFor(SOON);
  await home.dismissSlide('slide-rewards');
  await waitUntilSaved(/dismissedBanners\W+slide-rewards/);
  await restart();
  await home.slide('slide-notifications').waitFor(SOON);
  // Counting does not wait, so this comes after the next slide has appeared. Earlier, two zeros
  // could just mean that the home was not drawn yet.
  expect([await home.slide('slide-rewards').count(), await home.step.count()]).toEqual([0, 0]);
});
