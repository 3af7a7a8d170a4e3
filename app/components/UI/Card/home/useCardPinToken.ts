import { AppThemeKey, useTheme } from '@nembra/design-system';
import { useMutation } from '@tanstack/react-query';
import { EngineHolder } from '~/core/Engine/holder';
import { pinKeys } from '../queries/cardQueries';

/** The colours in which the issuer draws a PIN. */
export const PIN_CSS = {
  dark: { backgroundColor: '#121314', textColor: '#FFF' },
  light: { backgroundColor: '#FFF', textColor: '#000' },
} as const;

/** Asks the issuer for a picture of the card's PIN. Whoever has its address sees the PIN: nothing keeps it. */
export function useCardPinToken() {
  const { themeAppearance } = useTheme();
  const { mutateAsync, isPending, error, data, reset } = useMutation({
    mutationKey: pinKeys.token(),
    gcTime: 0,
    mutationFn: async () =>
      EngineHolder.context.CardController.getCardPinView({
        customCss: PIN_CSS[themeAppearance === AppThemeKey.dark ? 'dark' : 'light'],
      }),
  });
  return { generatePinToken: mutateAsync, isLoading: isPending, error, imageUrl: data?.url ?? null, reset };
}
