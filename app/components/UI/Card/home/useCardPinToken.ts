import { AppThemeKey, useTheme } from '@nembra/design-system';
import { useMutation } from '@tanstack/react-query';
import { EngineHolder } from '~/core/Engine/holder';
import { pinKeys } from '../queries/cardQueries';
import { loadPicture } from './loadPicture';

/** The colours in which the issuer draws a PIN. */
export const PIN_CSS = {
  dark: { backgroundColor: '#121314', textColor: '#FFF' },
  light: { backgroundColor: '#FFF', textColor: '#000' },
} as const;

/** Asks the issuer for a picture of the card's PIN. Nothing keeps it. */
export function useCardPinToken() {
  const { themeAppearance } = useTheme();
  const { mutateAsync, isPending, error, data, reset } = useMutation({
    mutationKey: pinKeys.token(),
    gcTime: 0,
    mutationFn: async () => {
      const { url } = await EngineHolder.context.CardController.getCardPinView({
        customCss: PIN_CSS[themeAppearance === AppThemeKey.dark ? 'dark' : 'light'],
      });
      return { url: await loadPicture(url) };
    },
  });
  return { generatePinToken: mutateAsync, isLoading: isPending, error, imageUrl: data?.url ?? null, reset };
}
