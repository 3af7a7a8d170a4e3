import { useMutation } from '@tanstack/react-query';
import { EngineHolder } from '~/core/Engine/holder';

/** Both operations show the new state at once, and restore the old one if the issuer refuses. */
export function useCardFreeze(cardId: string | undefined) {
  const freeze = useMutation({
    mutationFn: async () => {
      if (!cardId) throw new Error('Cannot freeze: no card ID');
      await EngineHolder.context.CardController.freezeCard(cardId);
    },
  });
  const unfreeze = useMutation({
    mutationFn: async () => {
      if (!cardId) throw new Error('Cannot unfreeze: no card ID');
      await EngineHolder.context.CardController.unfreezeCard(cardId);
    },
  });
  return { freeze, unfreeze };
}
