/*
 * Follows one game in the prediction markets while the test changes its score and breaks the
 * connection. The app first has to show a live change, then mark its prices as old, and after the
 * recovery show the score it missed.
 */
import { controlWorld, testWallets } from 'local-world';
import { expect, it } from 'vitest';
import { homeScreen } from '../drivers/home';
import { loginScreen } from '../drivers/login';
import { predictScreens } from '../drivers/predict';
import { setStage } from '../support/openApp';

const wallet = testWallets.funded;
const PATIENT = { timeout: 45_000 };
/**
 * The same id finds the card in the app and names the game to the simulated back end, so the two
 * have to agree.
 */
const GAME = '30001';

it('leads from the home to a game, marks prices as old while the connection is broken, and catches up', async () => {
  const { world, openPhone } = await setStage();
  const control = controlWorld(world.url);
  const page = await openPhone({ wallet, isLocked: true });
  page.setDefaultTimeout(PATIENT.timeout);
  const predict = predictScreens(page);
  await loginScreen(page).unlock(wallet.password);
  await homeScreen(page).press('PREDICT_BUTTON');
  // Right after the login the whole wallet asks for its data, and a busy machine answers the markets last.
  await predict.liveCard(GAME).click({ timeout: 120_000 });
  await control.run('polymarket', 'setGame', { event: GAME, score: '14-24' });
  // The home team's score is the second number: "14-24" shows as 24.
  await expect.poll(() => predict.homeScore.innerText(), PATIENT).toBe('24');

  // New connections have to fail before the open ones are dropped, or the app could recover
  // unnoticed.
  await control.setScenario('polymarket', 'down');
  await control.run('world', 'dropSockets', { of: 'polymarket' });
  await predict.oldPrices.waitFor();
  // Two changes happen while the app hears nothing. The first leaves the home score at 24 and the
  // second lifts it to 31, so the last check needs the latest state.
  await control.run('polymarket', 'setGame', { event: GAME, score: '21-24' });
  await control.run('polymarket', 'setGame', { event: GAME, score: '21-31' });
  await control.setScenario('polymarket', 'normal');
  await predict.oldPrices.waitFor({ state: 'detached' });
  await expect.poll(() => predict.homeScore.innerText(), PATIENT).toBe('31');
});
