import { controlWorld, testWallets } from 'local-world';
import { expect, it } from 'vitest';
import {
  CardHomeSelectors as ids,
  SpendingLimitSelectors as limit,
  CardAuthenticationSelectors as signIn,
} from '~/components/UI/Card/testIds';
import { strings } from '~/locales/i18n';
import { confirmScreen } from '../drivers/confirm';
import { loginScreen } from '../drivers/login';
import { menuScreen } from '../drivers/menu';
import { setStage } from '../support/openApp';

const SOON = { timeout: 60_000 };
const wallet = testWallets.funded;
const holder = { email: 'flow@example.com', password: 'a long enough password' };

it('a limit that was approved when the app was killed holds with the issuer too, and a sign-out leaves nothing', async () => {
  const { world, openPhone } = await setStage();
  const control = controlWorld(world.url);
  await control.run('baanx', 'addCardholder', {
    ...holder,
    region: 'international',
    funded: { address: wallet.addresses[0], amount: '100', limit: '10' },
  });
  const page = await openPhone({ wallet });
  page.setDefaultTimeout(SOON.timeout);
  const openCard = async () => {
    await menuScreen(page).open();
    await menuScreen(page).choose('MANAGE_CARD');
  };
  await openCard();
  // A wallet with a linked card shows the card's balance from the chain; any other shows the welcome screen.
  const enter = page.getByTestId(ids.SIGN_IN_BUTTON).or(page.getByText(strings('card.welcome.begin')));
  await enter.first().click();
  const has = page.getByText(strings('card.card_onboarding.sign_up.i_already_have_an_account'), { exact: true });
  await has.or(page.getByTestId(signIn.EMAIL_FIELD)).first().waitFor();
  if (await has.isVisible()) await has.click();
  await page.getByTestId(signIn.EMAIL_FIELD).fill(holder.email);
  await page.getByTestId(signIn.PASSWORD_FIELD).fill(holder.password);
  await page.getByTestId(signIn.VERIFY_ACCOUNT_BUTTON).last().click();
  await page
    .getByTestId(ids.LIMIT_ROW)
    .getByText(strings('card.rows.limit_left', { amount: '10 USDC' }))
    .waitFor();

  await control.setScenario('baanx', 'failing', { only: '/post-approval' });
  await page.getByTestId(ids.LIMIT_ROW).click();
  await page.getByTestId(limit.SPENDING_LIMIT_ROW).click();
  await page.getByTestId(limit.LIMIT_INPUT).fill('25.5');
  await page.getByRole('button', { name: strings('card.card_spending_limit.set') }).click();
  await page.getByTestId(limit.CONFIRM_BUTTON).click();
  await confirmScreen(page).confirm();
  await page.getByText(strings('card.card_spending_limit.unreported', { amount: '25.5 USDC' })).waitFor();

  await control.setScenario('baanx', 'normal');
  await page.reload();
  await loginScreen(page).unlock(wallet.password);
  await openCard();
  await page
    .getByTestId(ids.LIMIT_ROW)
    .getByText(strings('card.rows.limit_left', { amount: '25.5 USDC' }))
    .waitFor();

  await page.getByTestId(ids.SIGN_OUT_ROW).click();
  await page.getByRole('button', { name: strings('card.sign_out.confirm'), exact: true }).click();
  await page.getByTestId(ids.SIGN_OUT_ROW).waitFor({ state: 'detached' });
  const stored = await page.evaluate(() => JSON.stringify(localStorage));
  for (const secret of [holder.email, holder.password]) expect(stored).not.toContain(secret);
});
