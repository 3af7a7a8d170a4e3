/*
 * Shows a removal dialog over the confirmation screen. The dialog has no open flag: it is there
 * while this section is mounted, so Cancel, Remove and dismissing it all call onBack, and nothing
 * is removed.
 */
import { Button, ButtonRow, ButtonVariant, Dialog } from '@nembra/design-system';
import { ScreenSection } from './ScreenSection';

export function DialogSection({ onBack }: { onBack: () => void }) {
  return (
    <>
      <ScreenSection onBack={onBack} />
      <Dialog
        title="Remove this contact?"
        description="You can add Maya Lindqvist again at any time."
        onDismiss={onBack}
      >
        <ButtonRow>
          <Button variant={ButtonVariant.Secondary} isFullWidth onPress={onBack}>
            Cancel
          </Button>
          <Button isDanger isFullWidth onPress={onBack}>
            Remove
          </Button>
        </ButtonRow>
      </Dialog>
    </>
  );
}
