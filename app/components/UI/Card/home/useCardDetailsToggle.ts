/*
 * Fetches the card's details on request and holds them only in the state of two mutations, one for
 * text and one for a picture. A press goes through toggleCardDetails, which sends a signed-out
 * owner to sign in, ignores presses while loading, hides details that are shown, and otherwise
 * authenticates before it fetches. Leaving the screen runs the same hide as the button.
 */
import { useNavigation } from '@react-navigation/native';
import { useMutation } from '@tanstack/react-query';
import { useContext, useState } from 'react';
import { useSelector } from 'react-redux';
import { ToastContext } from '~/component-library/components/Toast';
import { useAuthentication } from '~/core/Authentication';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectCardActiveProviderId, selectIsCardAuthenticated } from '~/selectors/cardController';
import { CardActions } from '~/util/card';
import { useCardCapabilities } from '../hooks/useCardCapabilities';
import { useForgetOnLeave } from '../hooks/useForgetOnLeave';
import { withBiometricAuth } from '../sheets/withBiometricAuth';
import { trackCardButton } from '../util/trackCardButton';
import { loadPicture } from './loadPicture';
import { readSensitiveDetails } from './readSensitiveDetails';

/** The colour of the card's face. The issuer's picture is drawn over it in the same colour. */
export const CARD_FACE = '#0C1136';
/**
 * Sent with the request for the picture, so that its background matches the face behind it.
 */
const DETAILS_CSS = { backgroundColor: CARD_FACE, textColor: '#FFF' };

/** Shows the card's details after the owner has authenticated, and hides them again. They are not stored. */
export function useCardDetailsToggle() {
  const navigation = useNavigation<NavigationReference>();
  const { toastRef } = useContext(ToastContext);
  const { reauthenticate } = useAuthentication();
  const isAuthenticated = useSelector(selectIsCardAuthenticated);
  const providerId = useSelector(selectCardActiveProviderId);
  const capabilities = useCardCapabilities();
  // The picture's mutation ends once the data URL exists, but the image must still be drawn. This
  // flag covers that gap.
  const [isImageLoading, setIsImageLoading] = useState(false);

  // With a gcTime of 0 the query library does not keep the result in its cache once nothing uses
  // the mutation.
  const sensitive = useMutation({
    gcTime: 0,
    mutationFn: async () => readSensitiveDetails(await EngineHolder.context.CardController.getCardSensitiveDetails()),
  });
  const picture = useMutation({
    gcTime: 0,
    mutationFn: async () => {
      const { url } = await EngineHolder.context.CardController.getCardDetailsView({ customCss: DETAILS_CSS });
      return loadPicture(url);
    },
  });
  // Until the capabilities are known, this is the picture.
  const source = capabilities?.supportsSensitiveDetailsView ? sensitive : picture;
  const isLoading = source.isPending || isImageLoading;

  // Resets both mutations, whichever was used, which clears their data and errors alike.
  const hide = () => {
    setIsImageLoading(false);
    sensitive.reset();
    picture.reset();
  };
  useForgetOnLeave(hide);

  async function toggleCardDetails(): Promise<void> {
    if (!isAuthenticated) {
      navigation.navigate(RouteNames.CARD.AUTHENTICATION, { showAuthPrompt: true });
      return;
    }
    if (isLoading) return;
    // Hiding needs no authentication.
    if (source.data) {
      trackCardButton(providerId, { action: CardActions.HIDE_CARD_DETAILS_BUTTON });
      hide();
      return;
    }
    await withBiometricAuth({
      reauthenticate,
      navigation,
      toastRef,
      passwordDescription: strings('card.card_home.details_password'),
      onSuccess: async () => {
        // Set before the request starts, so that loading does not lapse between the answer and the
        // drawn image. Text needs no such wait.
        setIsImageLoading(source === picture);
        // This failure is shown on the card, because the authentication itself has succeeded.
        await source.mutateAsync().catch(() => setIsImageLoading(false));
      },
    });
  }

  return {
    toggleCardDetails,
    isLoading,
    secrets: sensitive.data,
    imageUrl: picture.data,
    error: source.error,
    /** Call this when the picture was drawn, or could not be. */
    onImageEnd: (isDrawn: boolean) => {
      setIsImageLoading(false);
      // Dropping the data makes imageUrl undefined, so the card's own drawing returns in place of
      // an empty face.
      if (!isDrawn) picture.reset();
    },
  };
}
