import { useTheme } from '@nembra/design-system';
import { useMutation } from '@tanstack/react-query';
import { EngineHolder } from '~/core/Engine/holder';
import { pinKeys } from '../queries/cardQueries';
import { loadPicture } from './loadPicture';

/** Requests a picture of the card's PIN from the issuer, in the colours of its sheet. It is not stored. */
export function useCardPinToken() {
  const { colors } = useTheme();
  const { mutateAsync, isPending, error, data, reset } = useMutation({
    mutationKey: pinKeys.token(),
    gcTime: 0,
    mutationFn: async () => {
      const { url } = await EngineHolder.context.CardController.getCardPinView({
        customCss: { backgroundColor: colors.background.elevated1, textColor: colors.text.default },
      });
      return { url: await loadPicture(url) };
    },
  });
  return { generatePinToken: mutateAsync, isLoading: isPending, error, imageUrl: data?.url ?? null, reset };
}
