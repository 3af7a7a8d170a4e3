import type { PredictGame, PredictOutcome } from '@nembra/predict-controller';
import { expect, it } from 'vitest';
import { renderScreen } from '~/test/renderScreen';
import { OutcomesContent } from './OutcomesContent';

it.each([
  { type: 'both_teams_to_score', isWholeGame: true },
  { type: 'soccer_halftime_result', isWholeGame: false },
  { type: 'both_teams_to_score_first_half', isWholeGame: false },
  { type: 'soccer_penalty_shootout', isWholeGame: false },
])('says that the 90 minutes decide a soccer market only if they do: $type', async ({ type, isWholeGame }) => {
  const outcome = { id: '1', title: 'Question', sportsMarketType: type, tokens: [{ id: '1', title: 'Yes' }] };
  const group = { key: type, outcomes: [outcome as PredictOutcome] };
  const game = { league: 'epl' } as PredictGame;
  const screen = await renderScreen(() => (
    <OutcomesContent group={group} game={game} onRegTimeInfoPress={() => undefined} />
  ));
  await expect.element(screen.getByText('Question')).toBeVisible();
  expect(screen.getByText('Regular time').elements()).toHaveLength(isWholeGame ? 1 : 0);
});
