import { HeaderStandard, Spinner, useTailwind } from '@nembra/design-system';
import { tryParseJson } from '@nembra/primitives';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { camera } from '~/platform/camera';
import { WebView, type WebViewError } from '~/platform/web-view';
import { AppLogger } from '~/util/logger';
import { CardOnboardingSelectors as ids } from '../testIds';

type CheckPageProps = {
  url: string;
  /** Called with the page's own messages, as JSON. They are a hint that something has happened, and no proof. */
  onMessage?(message: unknown): void;
  /** The address at which the check ends. It is never opened. */
  redirectUrl?: string;
  /** Called when the user has closed the page or finished it. */
  onLeave(): void;
  onError(error: WebViewError): void;
};

/** The web page on which the applicant shows their documents and their face. */
export function CheckPage({ url, onMessage, redirectUrl, onLeave, onError }: CheckPageProps) {
  const tw = useTailwind();
  const [isCameraAsked, setCameraAsked] = useState(false);
  const [isLoading, setIsLoading] = useState(true);
  // If the phone asked because of the page, the app would seem to be left, and the wallet could lock.
  useEffect(() => {
    camera
      .requestAccess()
      .catch((error) => AppLogger.error(error, 'The phone could not ask for the camera'))
      .finally(() => setCameraAsked(true));
  }, []);
  const shouldLoad = (next: string): boolean => {
    const isEnd = redirectUrl !== undefined && next.startsWith(redirectUrl);
    if (isEnd) onLeave();
    return !isEnd && /^https?:/i.test(next);
  };
  return (
    <View style={tw('flex-1 bg-default')}>
      <HeaderStandard
        includesTopInset
        title={strings('card.card_onboarding.verify_identity.title')}
        onClose={onLeave}
      />
      <View style={tw('flex-1')}>
        {isCameraAsked ? (
          <WebView
            source={{ url }}
            usesCamera
            shouldLoad={shouldLoad}
            onMessage={({ data, origin }) => {
              if (origin === new URL(url).origin) onMessage?.(tryParseJson(data));
            }}
            onLoadEnd={() => setIsLoading(false)}
            onError={onError}
            testID={ids.VERIFF_PAGE}
          />
        ) : null}
        {isLoading ? (
          <View style={tw('absolute inset-0 items-center justify-center')} pointerEvents="none">
            <Spinner />
          </View>
        ) : null}
      </View>
    </View>
  );
}
