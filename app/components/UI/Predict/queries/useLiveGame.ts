import { correctedNow } from '@nembra/controller-host';
import { applyGameUpdate, type GameUpdate, type PredictGame } from '@nembra/predict-controller';
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useMemo, useState } from 'react';
import { EngineHolder } from '~/core/Engine/holder';

/** A game may start earlier than announced. */
const SOON_MS = 15 * 60_000;

/** The game with its live score and clock, while the screen is focused. */
export function useLiveGame(game: PredictGame | undefined): PredictGame | undefined {
  const [update, setUpdate] = useState<GameUpdate>();
  const id = game?.id;
  const isPlayed =
    game !== undefined && game.status !== 'ended' && !(Date.parse(game.startTime) > correctedNow() + SOON_MS);
  useFocusEffect(
    useCallback(() => {
      if (!id || !isPlayed) return;
      return EngineHolder.context.PredictController.subscribeToGameUpdates(id, setUpdate);
    }, [id, isPlayed]),
  );
  return useMemo(() => (game && update?.gameId === game.id ? applyGameUpdate(game, update) : game), [game, update]);
}
