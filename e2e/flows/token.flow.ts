/*
 * Follows tokens through the wallet: the page of a held token, hiding it, adding others by address
 * or search, and marking those that imitate the coin. Contracts are deployed to local chains
 * during the test, so the wallet meets tokens that it does not know beforehand. The first flow is
 * one long sequence in which the hidden token is added back and the impostor added by address
 * turns up again in the search. The second checks one marking rule on three screens.
 */
import { connectToChain, controlWorld, payOnEthereum, testWallets, tokens } from 'local-world';
import { expect, it } from 'vitest';
import { strings } from '~/locales/i18n';
import { activityDetailsScreen, activityScreen } from '../drivers/activity';
import { addTokenScreen } from '../drivers/addToken';
import { homeScreen } from '../drivers/home';
import { tokenScreen } from '../drivers/token';
import { setStage } from '../support/openApp';

const SOON = { timeout: 60_000 };
const AVALANCHE = 43114;
const LONG_NAME = 'The Very Official Ether Of The Ethereum Foundation, Honestly';
/** The code of a contract that returns 2^256 - 1 for every call. */
const NONSENSE_CODE = '0x60001960005260206000f3';

it('shows a token with its history, hides it, and adds tokens by address and from a search', async () => {
  const { world, openPhone } = await setStage();
  const wallet = testWallets.funded;
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  const page = await openPhone({ wallet });
  const home = homeScreen(page);
  const token = tokenScreen(page);
  const add = addTokenScreen(page);
  const { coin, ticket } = tokens;

  await home.row(coin.symbol).click(SOON);
  await token.chart.waitFor(SOON);
  await expect.poll(() => token.price.innerText()).toBe('$1.84');
  // 2,500 tokens at $1.84 are $4,600.00.
  await expect.poll(() => token.balance.innerText()).toMatch(/2,500 LCOIN\s+\$4,600\.00/);
  await token.choosePeriod('1y');
  await token.change.getByText('past year').waitFor(SOON);
  // The first point of the chart is compared with itself, so the change is zero, while the price
  // shown becomes the one of a year ago.
  await token.touchChart(0);
  await token.change.getByText('+$0.00 (+0.00%)').waitFor();
  expect(await token.price.innerText()).not.toBe('$1.84');
  await token.liftFinger();
  await token.change.getByText('past year').waitFor();

  // The browser refuses to let the page read the clipboard without this permission, and the two
  // checks below read it.
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await token.copyAddress();
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe(coin.address);
  await token.copyPicture();
  await expect
    .poll(() => page.evaluate(async () => (await navigator.clipboard.read())[0]?.types), SOON)
    .toEqual(['image/png']);
  await token.receive();
  await page.getByLabel(wallet.addresses[0], { exact: true }).waitFor();
  // Returns from the receive screen to the token, whose send button is used next.
  await page.goBack();
  await token.action('send').click();
  await token.screen.waitFor({ state: 'hidden' });
  await page.goBack();

  await token.hide();
  await page.getByText(strings('wallet.token_toast.token_hidden_title')).waitFor();
  // Detached, not merely hidden: the page of a hidden token has to close, and its row has to leave
  // the home.
  await token.screen.waitFor({ state: 'detached' });
  await home.row(coin.symbol).waitFor({ state: 'detached' });

  await add.openFromHome();
  // An account's own address is well formed but has no code, so the form must look at the chain to
  // refuse it.
  await add.typeAddress(wallet.addresses[0]);
  await add.addressWarning.getByText('There is no contract').waitFor(SOON);
  expect(await add.addButton.isDisabled()).toBe(true);
  await add.typeAddress(ticket.address);
  await add.addressWarning.getByText(strings('add_asset.errors.listed')).waitFor(SOON);

  // Code is placed at this address directly, which gives a contract that answers every call but is
  // no token.
  const nonsense = `0x${'77'.repeat(20)}` as const;
  await chain.setCode({ address: nonsense, bytecode: NONSENSE_CODE });
  await add.typeAddress(nonsense);
  await add.screen.getByText(strings('add_asset.errors.no_token')).waitFor(SOON);
  // The symbol is filled first, so that only the decimals can keep the button disabled in the
  // loop.
  await add.symbol.fill('ODD');
  // Decimals are a uint8, from 0 to 255. Empty, one too many, a fraction, a negative and an
  // exponent must all be refused; the value labels a failed check.
  for (const decimals of ['', '256', '1.5', '-1', '1e1']) {
    await add.decimals.fill(decimals);
    expect(await add.addButton.isDisabled(), decimals).toBe(true);
  }

  // The spaces around the address imitate a careless paste. Adding the token again also undoes the
  // hiding above.
  await add.typeAddress(` ${coin.address} `);
  await expect.poll(() => add.symbol.inputValue(), SOON).toBe(coin.symbol);
  await add.addButton.click();
  await home.row(coin.symbol).getByText('2,500 LCOIN').waitFor(SOON);

  await controlWorld(world.url).setScenario('prices', 'tiny');
  await add.openFromHome();
  // The contract is newer than the block that the wallet has just read.
  const impostor = await chain.deploy('Token', [LONG_NAME, 'ETH', 18]);
  // The symbol is that of the coin, but the address is a contract, which is what the warning is
  // about.
  await add.typeAddress(impostor);
  await add.screen.getByText("isn't the coin of").waitFor(SOON);
  await add.addButton.click();
  await add.screen.waitFor({ state: 'detached', ...SOON });

  // Deployed on another chain than the one used so far, so adding it must also add the network.
  await connectToChain({ worldUrl: world.url, chainId: AVALANCHE }).deploy('Token', ['Honest Snow', 'SNOW', 8]);
  await add.openFromHome();
  await add.search('honest');
  await add.result('SNOW').click(SOON);
  // The search for 'honest' finds the long name too, but that token was added a moment ago and
  // cannot be chosen again.
  expect(await add.result(LONG_NAME).isDisabled()).toBe(true);
  await add.review();
  await add.confirmation.getByText(/This also adds Avalanche/).waitFor();
  await add.confirm();
  await add.screen.waitFor({ state: 'detached', ...SOON });

  await home.openAllTokens();
  await page
    .getByRole('button', { name: /^Honest Snow, Avalanche/ })
    .last()
    .waitFor(SOON);
  await page.getByRole('button', { name: LONG_NAME }).last().click();
  await token.price.getByText('$0.0₈12').waitFor(SOON);
  await token.screen.getByText("isn't the coin of").waitFor();
  expect(await token.action('send').isDisabled()).toBe(true);
});

it('marks a token that a stranger has sent wherever it could pass for the coin', async () => {
  const { world, openPhone } = await setStage();
  const [to] = testWallets.new.addresses;
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  // With 0 decimals, the 10 units minted below show as 10 ETH, an amount that sets the impostor
  // apart from the 5 real ETH.
  const impostor = await chain.deploy('Token', ['Ethereum', 'ETH', 0]);
  await chain.mint({ token: impostor, to, amount: 10n });
  await payOnEthereum({ worldUrl: world.url, address: to });
  const page = await openPhone({ wallet: testWallets.new });
  const [home, activity] = [homeScreen(page), activityScreen(page)];
  // Rows are found by amount, because the coin and the impostor share the symbol ETH. The two
  // genuine rows must be without the mark, so marking everything fails as well.
  const expectOnlyImpostorMarked = async () => {
    for (const amount of ['5 ETH', '1,000 LUSD', '10 ETH']) {
      const row = page.getByRole('button', { name: amount }).last();
      await expect.poll(async () => (await row.innerText()).includes('Not verified'), SOON).toBe(amount === '10 ETH');
    }
  };

  await home.row('LUSD').waitFor(SOON);
  await expectOnlyImpostorMarked();
  await activity.open();
  await activity.row('+10 ETH').waitFor(SOON);
  await expectOnlyImpostorMarked();
  await activity.row('+10 ETH').click();
  // The details must show the contract's address, the one thing that an impostor cannot copy.
  await activityDetailsScreen(page).waitFor(impostor);
  await activityDetailsScreen(page).back();
  await home.open();
  await home.press('SEND_BUTTON');
  await page.getByText(strings('send.asset_title')).waitFor();
  // The list of assets to send is the third place where the two could be confused.
  await expectOnlyImpostorMarked();
});
