/*
 * Shows toasts in two ways. Toast drawn as a component stays in the page, where its severities and
 * text lengths can be compared at rest. The toast function, called from a button, raises a live
 * one over the app.
 */
import { Button, ButtonVariant, Toast, ToastSeverity, toast } from '@nembra/design-system';
import { Sample } from './Sample';

export function ToastSection() {
  // The first button's toast uses the default timeout, while the second sets hasNoTimeout and has
  // to be swiped away. Tests can find the first button by its testID, so renaming that would break
  // such a lookup.
  return (
    <>
      {Object.entries(ToastSeverity).map(([name, severity]) => (
        <Sample key={name} name={name}>
          <Toast severity={severity} title="You received 120 USDC" description="$120.00, from Jonas" />
        </Sample>
      ))}
      <Sample name="One line">
        <Toast title="Address copied" />
      </Sample>
      <Sample name="Many lines">
        <Toast
          severity={ToastSeverity.Danger}
          title="The payment did not leave"
          description="This network isn't answering. Your money is safe. Try again, or choose another node."
        />
      </Sample>
      <Sample name="Live">
        <Button
          testID="gallery-toast"
          variant={ButtonVariant.Secondary}
          onPress={() => toast({ title: 'Address copied', severity: ToastSeverity.Success })}
        >
          Show a toast
        </Button>
        <Button
          variant={ButtonVariant.Secondary}
          onPress={() => toast({ title: 'Swipe this away', hasNoTimeout: true })}
        >
          Show one that stays
        </Button>
      </Sample>
    </>
  );
}
