import { ButtonIcon, dismissToast, ToastSeverity, toast, useControlWords } from '@nembra/design-system';
import { useRef } from 'react';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import { type AnalyticsEventDefinition, useAnalytics } from '~/util/analytics';
import { ClipboardHelper } from '~/util/clipboard';

const COPY_PAUSE_MS = 2000;

export function useCredentialActions() {
  const { trackEvent, createEventBuilder } = useAnalytics();
  const words = useControlWords();
  const lastCopyTime = useRef(Number.NEGATIVE_INFINITY);

  function track(action: string, event: AnalyticsEventDefinition): void {
    trackEvent(createEventBuilder(KestlyticsEvents.REVEAL_SRP_COMPLETED).addProperties({ action }).build());
    trackEvent(createEventBuilder(event).build());
  }

  function onTabChange(index: number): void {
    if (index === 0) track('viewed SRP', KestlyticsEvents.VIEW_SRP);
    if (index === 1) track('viewed QR code', KestlyticsEvents.VIEW_SRP_QR);
  }

  async function copy(phrase: string): Promise<void> {
    const now = Date.now();
    if (now - lastCopyTime.current < COPY_PAUSE_MS) return;
    lastCopyTime.current = now;
    track('copied to clipboard', KestlyticsEvents.COPY_SRP);
    try {
      await ClipboardHelper.setStringExpire(phrase);
    } catch {
      toast({ title: strings('reveal_credential.copy_failed'), severity: ToastSeverity.Danger });
      return;
    }
    toast({
      title: strings('reveal_credential.copied_to_clipboard'),
      endAccessory: <ButtonIcon iconName="Close" accessibilityLabel={words.close} onPress={dismissToast} />,
    });
  }

  return { onTabChange, copy };
}
