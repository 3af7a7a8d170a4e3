import { AlarmProvider } from '@nembra/design-system';
import { ScreenSection } from './ScreenSection';

/** The same screen for known theft. */
export function AlarmSection({ onBack }: { onBack: () => void }) {
  return (
    <AlarmProvider>
      <ScreenSection onBack={onBack} />
    </AlarmProvider>
  );
}
