import { toast } from '@nembra/design-system';
import { useEffect, useEffectEvent } from 'react';
import { strings } from '~/locales/i18n';
import { useCloseScreen } from '~/util/navigation/useCloseScreen';

/** Tells the user to return to the app that they came from. It is a toast, so it opens no screen. */
export function ReturnToAppNotification() {
  const close = useEffectEvent(useCloseScreen());
  useEffect(() => {
    toast({
      title: strings('sdk.return_to_app.title'),
      description: strings('sdk.return_to_app.description'),
    });
    close();
  }, []);
  return null;
}
