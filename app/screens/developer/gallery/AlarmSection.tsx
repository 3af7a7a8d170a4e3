import { AlarmProvider } from '@nembra/design-system';
import { ScreenSection } from './ScreenSection';

/** The confirmation screen with a theft warning. */
export function AlarmSection({ onBack }: { onBack: () => void }) {
  return (
    <AlarmProvider>
      <ScreenSection onBack={onBack} />
    </AlarmProvider>
  );
}
